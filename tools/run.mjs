// Runs one of the programs in this folder, after installing the packages that it needs.
import { dirname } from "node:path";
import { installPackages, run } from "./setup.mjs";

const [program, ...args] = process.argv.slice(2);
const isReady = installPackages(".") && installPackages(dirname(program));
process.exitCode = isReady && run(process.execPath, ["--import", "tsx", program, ...args]) ? 0 : 1;
