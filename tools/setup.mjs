// Brings the machine to where the project runs. It needs nothing but Node and npm.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** Runs a program in the project's folder with its output shown; answers whether it succeeded. */
export function run(command, args, stdio = "inherit") {
  // Windows finds npm and npx only through a shell, which tears arguments apart at blanks.
  const shell = process.platform === "win32" && command !== process.execPath;
  const { status, error } = spawnSync(command, args, { cwd: root, stdio, shell });
  if (error) console.error(`${command}: ${error.message}`);
  return status === 0;
}

/**
 * Installs a folder's packages when its lock file asks for others than are there; answers
 * whether they are.
 */
export function installPackages(folder) {
  const lockFile = join(root, folder, "package-lock.json");
  if (!existsSync(lockFile)) return true;
  const lock = createHash("sha256").update(readFileSync(lockFile)).digest("hex");
  const stamp = join(root, folder, "node_modules/.installed-lock");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === lock) return true;
  console.error("Installing packages ...");
  // Its errors must be seen, also when the caller runs npm silently.
  const install = ["ci", "--prefix", folder, "--no-audit", "--no-fund", "--loglevel=error"];
  // What npm reports is no part of a result that goes into a file.
  if (!run("npm", install, ["inherit", process.stderr, process.stderr])) {
    console.error("The packages could not be installed.");
    return false;
  }
  writeFileSync(stamp, lock);
  return true;
}
