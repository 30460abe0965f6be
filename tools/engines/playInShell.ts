/*
 * Replays a recorded match from a job file and prints hashes of its state on the way. Turns are
 * handed to the runner in batches, then executed one per loop step, so that runs with different
 * batch sizes or extra queries can be compared. An error reported by the runner is thrown, which
 * ends the run with a "failed" line in place of "done".
 */
import { createGameRunner } from "../../src/simulation/match/createGameRunner";
import type { RunnerOutput } from "../../src/simulation/match/GameRunner";
import { digestState } from "./digestState";
import type { ShellJob } from "./job";
import { mapsIn } from "./mapsIn";
import { readState } from "./matchState";
import { sendAllQueries } from "./sendAllQueries";
import { jobFile, print, readText, stopConsoleAndClock } from "./shell";

// The program that every engine runs. It prints a line for each hash, or for each value of the
// state, and "done" at the end.

const job: ShellJob = JSON.parse(readText(jobFile));

const maps = mapsIn(job.mapFolder);

async function play(): Promise<void> {
  const { startInfo, batch, digest } = job;
  // `to` is inclusive: with 100, turns 0 to 100 remain. Without it, all turns are kept.
  const turns = job.turns.slice(0, (digest.to ?? Number.POSITIVE_INFINITY) + 1);
  if (job.ticksBefore > 0) await playAnother(job.ticksBefore);
  const runner = await createGameRunner(startInfo, maps, failOnError);
  const { game } = runner;
  for (let tick = 0; tick < turns.length; tick++) {
    // With a batch of 3, turns 0 to 2 arrive before tick 0 and turns 3 to 5 before tick 3.
    if (tick % batch === 0) {
      for (const turn of turns.slice(tick, tick + batch)) runner.addTurn(turn);
      if (job.withQueries) sendAllQueries(game);
    }
    runner.executeNextTick(runner.pendingTurns());
    if (tick === job.describe) {
      readState(game, (part, name, value) => {
        print(`${part}: ${name}: ${typeof value === "string" ? value : Array.from(value).join()}`);
      });
      return;
    }
    // Counts from tick 0, not from `from`: a start of 10 with every 4 gives hashes at ticks 12, 16
    // and so on.
    if (tick >= digest.from && tick % digest.every === 0) {
      print(JSON.stringify(digestState(game)));
    }
  }
}

async function playAnother(ticks: number): Promise<void> {
  // Same settings and maps under another id, played without any intents. State that outlives a
  // match would show in the hashes of the real one.
  const startInfo = { ...job.startInfo, gameID: "another1" };
  const runner = await createGameRunner(startInfo, maps, failOnError);
  for (let turnNumber = 0; turnNumber < ticks; turnNumber++) {
    runner.addTurn({ turnNumber, intents: [] });
    runner.executeNextTick();
  }
}

function failOnError(output: RunnerOutput): void {
  if ("errMsg" in output) throw new Error(output.stack ?? output.errMsg);
}

// Has to come before the match starts. `print` still works afterwards, as it kept the original log
// function.
stopConsoleAndClock();
play().then(
  () => print("done"),
  (error) => print(`failed: ${error}\n${error.stack}`),
);
