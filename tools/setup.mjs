// Brings the machine to where the project runs. It needs nothing but Node and npm.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** Runs a program in the project's folder with its output shown; answers whether it succeeded. */
export function run(command, args) {
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  if (error) console.error(`${command}: ${error.message}`);
  return status === 0;
}

/** Installs the packages when the lock file asks for others than are there; answers whether they are. */
export function installPackages() {
  const lock = createHash("sha256")
    .update(readFileSync(`${root}package-lock.json`))
    .digest("hex");
  const stamp = `${root}node_modules/.installed-lock`;
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === lock) return true;
  console.log("Installing packages ...");
  // Its errors must be seen, also when the caller runs npm silently.
  if (!run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"])) return false;
  writeFileSync(stamp, lock);
  return true;
}
