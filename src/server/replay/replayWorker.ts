import { parentPort, workerData } from "node:worker_threads";
import { mapsIn } from "./mapsIn";
import { playAgain } from "./playAgain";

const { task, siteFolders } = workerData;
parentPort?.postMessage(await playAgain(task, mapsIn(siteFolders)));
