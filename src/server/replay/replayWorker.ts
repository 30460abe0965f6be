import { constants, platform, setPriority } from "node:os";
import { parentPort, workerData } from "node:worker_threads";
import { mapsIn } from "./mapsIn";
import { playAgain } from "./playAgain";

// The players' turns go first. Elsewhere this would slow down the whole process.
if (platform() === "linux") setPriority(constants.priority.PRIORITY_LOW);

const { task, siteFolders } = workerData;
parentPort?.postMessage(await playAgain(task, mapsIn(siteFolders)));
