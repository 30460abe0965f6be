import { constants, platform, setPriority } from "node:os";
import { parentPort, workerData } from "node:worker_threads";
import { readSoloRecord } from "../archive/soloRecord";
import { isWonAlone } from "../replay/isWonAlone";
import { playSentAgain } from "../replay/playAgain";

/** What the server lets others do. */
const jobs = { playSentAgain, isWonAlone, readSoloRecord };
export type Jobs = typeof jobs;

// The players' turns go first. Elsewhere this would slow down the whole process.
if (platform() === "linux") setPriority(constants.priority.PRIORITY_LOW);

const { job, input } = workerData as { job: keyof Jobs; input: never };
void jobs[job](input).then((result) => parentPort?.postMessage(result));
