/*
 * Plays workerMatch in a real worker and writes the state hashes, separated by spaces, into the
 * page's output element once there are as many updates as turns.
 */
import { WorkerClient } from "../../src/client/session/worker/WorkerClient";
import type { GameUpdate, TickErrorRecord } from "../../src/protocol/match/gameUpdates";
import { stateHashes, workerMatch } from "./workerMatch";

const { startInfo, terrain, turns } = workerMatch;
const client = new WorkerClient({ gameStartInfo: startInfo, preloadedTerrainMapData: terrain() });
await client.initialize();

const outputs: (GameUpdate | TickErrorRecord)[] = [];
// The callback is in place before the first turn is sent.
client.start((update) => {
  outputs.push(update);
  if (outputs.length < turns.length) return;
  document.querySelector("output")!.textContent = stateHashes(outputs).join(" ");
});
for (const turn of turns) client.sendTurn(turn);
