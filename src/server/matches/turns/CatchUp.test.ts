import { expect, test } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { turnsChecksum } from "../../../protocol/match/turnsChecksum";
import { openTestServer } from "../../testing/openTestServer";
import { TestClient } from "../../testing/TestClient";

test("who lacks many turns gets them piece by piece, and the live ones behind them", async () => {
  const { backend, origin } = await openTestServer();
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
  turns.length += 3000;
  const written = Array.from({ length: 1500 }, (_, i) => ({ turnNumber: first + 2 * i, intents }));
  await backend.database
    .insertInto("matchTurns")
    .values(written.map((turn) => ({ gameId: gameID, ...turn })))
    .execute();
  // The server ends the pause of a host who stays away.
  host.order({ type: "toggle_pause", paused: true });
  await guest.receive("heartbeat");
  host.drop();
  await guest.receive("turn", ({ turn }) =>
    turn.intents.some((intent) => intent.type === "toggle_pause" && !intent.paused),
  );

  host.wantsMissingTurns = false;
  for (let line = 0; line < 2; line++) {
    host.messages.length = 0;
    await host.rejoin(gameID, 0);
    await host.receive("rejoin_chunk", ({ seq }) => seq === 0);
    host.acknowledge(0);
    await host.receive("rejoin_chunk", ({ seq }) => seq === 1);
  }
  const now = turns.length;
  await guest.receive("turn", ({ turn }) => turn.turnNumber === now + 2);
  expect(host.messages.map(({ type }) => type)).not.toContain("turn");

  host.wantsMissingTurns = true;
  host.acknowledge(1);
  const { turn } = await host.receive("turn");
  const pieces = host.messages.filter((message) => message.type === "rejoin_chunk");
  for (const { turns, checksum } of pieces) expect(turnsChecksum(turns)).toBe(checksum);
  expect(pieces.findIndex(({ last }) => last)).toBe(pieces.length - 1);
  expect(pieces.at(-1)?.nextTurn).toBe(turn.turnNumber);
  const missed = host.turns().filter(({ turnNumber }) => turnNumber < first + 3000);
  expect(missed.filter(({ intents }) => intents.length > 0)).toEqual(
    written.map(({ turnNumber }) => ({ turnNumber, intents: JSON.parse(intents) })),
  );
});
