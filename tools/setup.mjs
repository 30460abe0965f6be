// Installs the project's packages. This file needs only Node and npm.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { lockCheckout } from "./lockCheckout.mjs";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** Runs a program in the project's folder and shows its output. Returns whether it succeeded. */
export function run(command, args, stdio = "inherit") {
  // Windows finds npm and npx only through a shell, which splits arguments at spaces.
  const shell = process.platform === "win32" && command !== process.execPath;
  const program = spawn(command, args, { cwd: root, stdio, shell });
  return new Promise((resolve) => {
    program.on("error", ({ message }) => {
      console.error(`${command}: ${message}`);
      resolve(false);
    });
    program.on("close", (status) => resolve(status === 0));
  });
}

/**
 * Installs a folder's packages if its lock file or the version of Node has changed. Returns whether
 * they are installed. `onUnpacked` is called when all packages can be used, except those that have
 * to be compiled.
 */
export async function installPackages(folder, onUnpacked = () => {}) {
  if (isInstalled(folder)) return true;
  return lockCheckout(async (lock) => {
    // Another process may have installed them meanwhile.
    if (isInstalled(folder)) return true;
    console.error("Installing packages ...");
    const flags = ["--ignore-scripts", "--no-audit", "--no-fund"];
    if (!(await npm(lock, folder, "ci", ...flags))) return false;
    onUnpacked();
    console.error(
      "Fetching their compiled parts ... What can't be fetched is compiled here, which takes a\n" +
        "minute or two and needs Python, make and a C++ compiler.",
    );
    if (!(await npm(lock, folder, "rebuild"))) return false;
    writeFileSync(stampOf(folder), wantedIn(folder));
    return true;
  });
}

async function npm(lock, folder, ...args) {
  // Shows npm's errors even when the caller runs npm silently.
  const options = ["--prefix", folder, "--loglevel=error"];
  // npm's messages go to stderr, since stdout may be written to a file. An npm that runs longer
  // than this process keeps the lock until it ends.
  const stdio = ["inherit", process.stderr, process.stderr, lock];
  if (await run("npm", [...args, ...options], stdio)) return true;
  console.error("The packages could not be installed.");
  return false;
}

function isInstalled(folder) {
  const wanted = wantedIn(folder);
  const stamp = stampOf(folder);
  return wanted === null || (existsSync(stamp) && readFileSync(stamp, "utf8") === wanted);
}

const stampOf = (folder) => join(root, folder, "node_modules/.installed-lock");

/** Compiled packages only work with the Node that they were compiled for. */
function wantedIn(folder) {
  const file = join(root, folder, "package-lock.json");
  if (!existsSync(file)) return null;
  const packages = createHash("sha256").update(readFileSync(file)).digest("hex");
  return `${packages} ${process.versions.modules}`;
}
