/*
 * Defines a fixed match of 400 turns, numbered from 0 to 399, in which the only order is a spawn
 * in turn 5, and extracts the state hashes from the updates of such a match. With the same input
 * and the same extraction, results from different environments can be compared.
 */
import type { GameUpdate, TickErrorRecord } from "../../src/protocol/match/gameUpdates";
import { GameUpdateType } from "../../src/protocol/match/gameUpdates";
import type { Turn } from "../../src/protocol/match/intents";
import { plains } from "../../src/simulation/testing/drawnMaps";
import { drawnTerrain, testStartInfo } from "../../src/simulation/testing/testMatch";

/** A short match with bots. Its state hashes must be the same in a browser and in Node. */
export const workerMatch = {
  startInfo: testStartInfo(["alice"], { bots: 8 }),
  // Draws the terrain anew for each call.
  terrain: () => drawnTerrain(plains(120, 90)),
  turns: Array.from(
    { length: 400 },
    (_, turnNumber): Turn => ({
      turnNumber,
      intents: turnNumber === 5 ? [{ type: "spawn", clientID: "alice", tile: 5000 }] : [],
    }),
  ),
};

export function stateHashes(outputs: readonly (GameUpdate | TickErrorRecord)[]): number[] {
  // An update can contain no hash or several, hence flatMap. A record without a tick is an error,
  // and it is thrown rather than left out of the comparison.
  return outputs.flatMap((output) => {
    if (!("tick" in output)) throw new Error(output.errMsg);
    return output.updates[GameUpdateType.Hash].map(({ hash }) => hash);
  });
}
