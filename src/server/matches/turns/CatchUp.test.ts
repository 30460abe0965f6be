/*
 * Checks that a client which lacks turns gets them complete and in order while the match keeps
 * producing new ones. The first test uses two clients of a test server and holds acknowledgements
 * back to see what the host receives meanwhile. The second drives `CatchUp` directly, with a turn
 * source that grows while it is being read.
 */
import { expect, test } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { turnsChecksum } from "../../../protocol/match/turnsChecksum";
import type { EncodedTurn } from "../../replay/replayMatch";
import { openTestServer } from "../../testing/openTestServer";
import { quickTimes } from "../../testing/quickTimes";
import { TestClient } from "../../testing/TestClient";
import { CatchUp } from "./CatchUp";
import { TurnLog } from "./TurnLog";

test("a client that lacks many turns gets them in chunks, and the new turns after them", async () => {
  const matchTimes = { ...quickTimes, absence: 1000 };
  const { backend, origin } = await openTestServer({}, { matchTimes });
  const gameID = generateID();
  const [host, guest] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(origin, name));
  for (const player of [host, guest]) await player.signIn();
  await host.post("create_game", gameID);
  for (const player of [host, guest]) await player.join(gameID);
  await host.post("start_game", gameID);
  await host.receive("start");
  const { myClientID: clientID } = await guest.receive("start");
  const turns = backend.matches.find(gameID)?.play?.turns;
  if (!turns) throw new Error("The match has not begun.");
  const intents = JSON.stringify([{ type: "attack", targetID: null, troops: 1000, clientID }]);
  const first = turns.length;
  turns.resume(first + 3000);
  // Only every second number gets a row, from `first` to `first + 2998`. The numbers between them
  // have no stored intents and must arrive as empty turns.
  const storedTurns = Array.from({ length: 1500 }, (_, i) => ({
    turnNumber: first + 2 * i,
    intents,
  }));
  await backend.database
    .insertInto("matchTurns")
    .values(storedTurns.map((turn) => ({ gameId: gameID, ...turn })))
    .execute();
  // The server ends the pause when the host is absent.
  host.order({ type: "toggle_pause", paused: true });
  await guest.receive("heartbeat");
  host.drop();
  await guest.receive("turn", ({ turn }) =>
    turn.intents.some((intent) => intent.type === "toggle_pause" && !intent.paused),
  );

  host.wantsMissingTurns = false;
  // Each round asks again from turn 0, so the chunk numbers must restart at 0 for a new
  // connection. Clearing the messages leaves only the last connection's chunks for the checks
  // below.
  for (let connection = 0; connection < 2; connection++) {
    host.messages.length = 0;
    await host.rejoin(gameID, 0);
    await host.receive("rejoin_chunk", ({ seq }) => seq === 0);
    host.acknowledge(0);
    await host.receive("rejoin_chunk", ({ seq }) => seq === 1);
  }
  const turnCount = turns.length;
  // Chunk 1 is still unacknowledged. The guest already has newer turns at this point, so the host
  // must not have been sent them.
  await guest.receive("turn", ({ turn }) => turn.turnNumber === turnCount + 2);
  expect(host.messages.map(({ type }) => type)).not.toContain("turn");

  host.wantsMissingTurns = true;
  host.acknowledge(1);
  const { turn } = await host.receive("turn");
  const chunks = host.messages.filter((message) => message.type === "rejoin_chunk");
  for (const { turns, checksum } of chunks) expect(turnsChecksum(turns)).toBe(checksum);
  expect(chunks.findIndex(({ last }) => last)).toBe(chunks.length - 1);
  // The first single turn must continue exactly where the last chunk ended, without a gap or a
  // repeat.
  expect(chunks.at(-1)?.nextTurn).toBe(turn.turnNumber);
  const missedTurns = host.turns().filter(({ turnNumber }) => turnNumber < first + 3000);
  expect(missedTurns.filter(({ intents }) => intents.length > 0)).toEqual(
    storedTurns.map(({ turnNumber }) => ({ turnNumber, intents: JSON.parse(intents) })),
  );
});

test("a slow database gives a client all turns, although the match goes on", async () => {
  const journal: EncodedTurn[] = [];
  const play = () => journal.push(turnLog.add(`["${"x".repeat(1000)}"]`));
  const turnLog = new TurnLog(async function* (first, end) {
    yield journal.slice(first, end);
    play();
  });
  // 100 turns of about 1000 characters exceed the 32,768 that `take` asks for by default, so
  // chunks must follow.
  for (let turn = 0; turn < 100; turn++) play();
  const catchUp = new CatchUp(turnLog, 0);
  const received: EncodedTurn[] = JSON.parse(await catchUp.take());
  for (let seq = 0; seq < 10 && !catchUp.isDone; seq++) {
    const turns = await catchUp.takeChunk();
    // The message itself is not needed, but without this call `acknowledge` would reject the
    // number and the chunk length would stay 0, too short to finish in ten rounds.
    catchUp.encodeChunk(turns);
    received.push(...JSON.parse(turns));
    catchUp.acknowledge(seq);
  }
  expect(received.map(({ turnNumber }) => turnNumber)).toEqual([...journal.keys()]);
});
