import type { GameUpdate, TickErrorRecord } from "../../src/protocol/match/gameUpdates";
import type { MessageFromWorker, MessageToWorker } from "../../src/protocol/match/workerMessages";
import { stateHashes, workerMatch } from "./workerMatch";

const hashes = document.querySelector("output")!;
const worker = new Worker(
  new URL("../../src/simulation/match/worker/browserWorker.ts", import.meta.url),
  { type: "module" },
);
const send = (message: MessageToWorker) => worker.postMessage(message);

const { startInfo, terrain, turns } = workerMatch;
const outputs: (GameUpdate | TickErrorRecord)[] = [];
worker.onmessage = ({ data }: MessageEvent<MessageFromWorker>) => {
  if (data.type !== "game_update_batch") return;
  outputs.push(...data.gameUpdates);
  if (outputs.length >= turns.length) hashes.textContent = stateHashes(outputs).join(" ");
};

send({
  type: "init",
  id: "match",
  gameStartInfo: startInfo,
  preloadedTerrainMapData: terrain(),
});
for (const turn of turns) send({ type: "turn", turn });
