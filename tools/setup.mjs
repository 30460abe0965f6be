// Brings the machine to where the project runs. It needs nothing but Node and npm.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** Runs a program in the project's folder with its output shown; answers whether it succeeded. */
export function run(command, args, stdio = "inherit") {
  // Windows finds npm and npx only through a shell, which tears arguments apart at blanks.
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
 * Installs a folder's packages when its lock file asks for others than are there; answers
 * whether they are.
 */
export async function installPackages(folder) {
  return (await unpackPackages(folder)) && (await compilePackages(folder));
}

/** The first half, after which all packages can be used but those that have to be compiled. */
export async function unpackPackages(folder) {
  if (isInstalled(folder)) return true;
  console.error("Installing packages ...");
  return npm(folder, "ci", "--ignore-scripts", "--no-audit", "--no-fund");
}

export async function compilePackages(folder) {
  if (isInstalled(folder)) return true;
  console.error(
    "Fetching their compiled parts ... What can't be fetched is compiled here, which takes a\n" +
      "minute or two and needs Python, make and a C++ compiler.",
  );
  if (!(await npm(folder, "rebuild"))) return false;
  writeFileSync(stampOf(folder), lockOf(folder));
  return true;
}

async function npm(folder, ...args) {
  // Its errors must be seen, also when the caller runs npm silently.
  const options = ["--prefix", folder, "--loglevel=error"];
  // What npm reports is no part of a result that goes into a file.
  const stdio = ["inherit", process.stderr, process.stderr];
  if (await run("npm", [...args, ...options], stdio)) return true;
  console.error("The packages could not be installed.");
  return false;
}

function isInstalled(folder) {
  const lock = lockOf(folder);
  const stamp = stampOf(folder);
  return lock === null || (existsSync(stamp) && readFileSync(stamp, "utf8") === lock);
}

const stampOf = (folder) => join(root, folder, "node_modules/.installed-lock");

function lockOf(folder) {
  const file = join(root, folder, "package-lock.json");
  return existsSync(file) ? createHash("sha256").update(readFileSync(file)).digest("hex") : null;
}
