// Runs one of the programs in this folder, after installing the packages that it needs.
import { dirname } from "node:path";
import { pathToFileURL } from "node:url";
import { installPackages, root } from "./setup.mjs";

// Some shells don't pass on the signals that npm sends them, so this process ends with its shell.
const shell = process.ppid;
const watch = () => process.ppid === shell || process.kill(process.pid, "SIGTERM");
if (process.env.npm_lifecycle_event) setInterval(watch, 500).unref();

const [node, , program, ...args] = process.argv;
process.chdir(root);
if ((await installPackages(".")) && (await installPackages(dirname(program)))) {
  process.argv = [node, program, ...args];
  const { register } = await import("tsx/esm/api");
  register();
  await import(pathToFileURL(program).href);
} else {
  process.exitCode = 1;
}
