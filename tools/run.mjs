// Runs one of the programs in this folder, after installing the packages that it needs.
import { dirname } from "node:path";
import { installPackages, run } from "./setup.mjs";

const [program, ...args] = process.argv.slice(2);
const isReady = (await installPackages(".")) && (await installPackages(dirname(program)));
const succeeded = isReady && (await run(process.execPath, ["--import", "tsx", program, ...args]));
process.exitCode = succeeded ? 0 : 1;
