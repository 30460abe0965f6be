import { constants, platform, setPriority } from "node:os";
import { parentPort, workerData } from "node:worker_threads";
import { readSoloRecord } from "../archive/soloRecord";
import { isWonAlone } from "../replay/isWonAlone";
import { replayInThread } from "../replay/replayMatch";

/** The jobs that `Threads` can run. */
const jobs = { replayInThread, isWonAlone, readSoloRecord };
export type Jobs = typeof jobs;

// The main thread sends the turns, so it runs first. Only Linux has priorities for single threads.
if (platform() === "linux") setPriority(constants.priority.PRIORITY_LOW);

const { job, input } = workerData as { job: keyof Jobs; input: never };
void jobs[job](input).then((result) => parentPort?.postMessage(result));
