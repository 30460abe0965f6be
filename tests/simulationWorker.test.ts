/*
 * Plays a fixed match twice, once directly in this process and once on a browser page, and
 * compares the hashes of the states. One tick is executed for each turn.
 */
import { expect, it } from "vitest";
import { createGameRunner } from "../src/simulation/match/createGameRunner";
import type { RunnerOutput } from "../src/simulation/match/GameRunner";
import { describeInBrowser } from "./browser";
import { stateHashes, workerMatch } from "./pages/workerMatch";

describeInBrowser("a browser's worker", "tests/pages/simulationWorker.html", ({ openPage }) => {
  it("plays the same match as a process without a worker", async () => {
    const outputs: RunnerOutput[] = [];
    const { startInfo, terrain, turns } = workerMatch;
    const runner = await createGameRunner(startInfo, terrain(), (output) => outputs.push(output));
    for (const turn of turns) {
      runner.addTurn(turn);
      runner.executeNextTick();
    }

    const page = await openPage("");
    // The locator waits until the page has written its hashes, which marks the end of its match.
    const hashes = await page.locator("output:not(:empty)").textContent();
    expect(hashes).toBe(stateHashes(outputs).join(" "));
  });
});
