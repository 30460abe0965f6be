/*
 * Plays one match without any intents and prints its times and memory as JSON for bench.ts. The
 * job is read when the script starts. `measure` then creates the game, attaches `ExecutionTimes`
 * to it, and times every tick.
 */
import { createGameRunner } from "../../src/simulation/match/createGameRunner";
import type { RunnerOutput } from "../../src/simulation/match/GameRunner";
import { mapsIn } from "../engines/mapsIn";
import { jobFile, print, readText } from "../engines/shell";
import { ExecutionTimes } from "./ExecutionTimes";
import type { BenchJob, Measurement } from "./job";

// Runs in a separate process, bundled into one script like the page's code.

const { startInfo, ticks, mapFolder }: BenchJob = JSON.parse(readText(jobFile));

async function measure(): Promise<Measurement> {
  const start = performance.now();
  const runner = await createGameRunner(startInfo, mapsIn(mapFolder), failOnError);
  const loadMs = performance.now() - start;
  const loaded = memoryInUse();
  const times = new ExecutionTimes(runner.game);
  const tickMs: number[] = [];
  let measuredTicksMs = 0;
  let halfway = 0;
  for (let turnNumber = 0; turnNumber < ticks; turnNumber++) {
    // Must come before the tick, since it decides whether the tick's executions are timed.
    const isMeasured = times.startTick(turnNumber);
    runner.addTurn({ turnNumber, intents: [] });
    const start = performance.now();
    runner.executeNextTick();
    const duration = performance.now() - start;
    tickMs.push(duration);
    if (isMeasured) measuredTicksMs += duration;
    // With 18,000 ticks, this is turn 9000. Collecting garbage happens outside the timed part.
    if (turnNumber === ticks >> 1) halfway = memoryInUse();
  }
  // Node gives `maxRSS` in kilobytes.
  const peak = process.resourceUsage().maxRSS * 1024;
  const memory = { loaded, halfway, end: memoryInUse(), peak };
  return { loadMs, tickMs, executionMs: times.byKind, measuredTicksMs, memory };
}

/** The memory that is still in use, including arrays. */
function memoryInUse(): number {
  globalThis.gc?.();
  const { heapUsed, external } = process.memoryUsage();
  return heapUsed + external;
}

function failOnError(output: RunnerOutput): void {
  if ("errMsg" in output) throw new Error(output.stack ?? output.errMsg);
}

const silence = () => {};
// The parent process parses the whole standard output as JSON, so no log may get into it.
// `console.error` still works, as it writes to the other stream.
Object.assign(console, { log: silence, info: silence, warn: silence });
measure().then(
  (measurement) => print(JSON.stringify(measurement)),
  (error: unknown) => {
    console.error(error);
    process.exitCode = 1;
  },
);
