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
  await host.hear("start");
  const { myClientID: clientID } = await guest.hear("start");
  const turns = backend.matches.find(gameID)?.play?.turns;
  const attack = { type: "attack", targetID: null, troops: 1000, clientID };
  for (let i = 0; i < 3000; i++) turns?.add(i % 2 ? "[]" : JSON.stringify([attack]));
  // The server ends the pause of a host who stays away.
  host.order({ type: "toggle_pause", paused: true });
  await guest.hear("heartbeat");
  host.drop();
  await guest.hear("turn", ({ turn }) =>
    turn.intents.some((intent) => intent.type === "toggle_pause" && !intent.paused),
  );

  host.wantsMissingTurns = false;
  for (let line = 0; line < 2; line++) {
    host.messages.length = 0;
    await host.rejoin(gameID, 0);
    await host.hear("rejoin_chunk", ({ seq }) => seq === 0);
    host.acknowledge(0);
    await host.hear("rejoin_chunk", ({ seq }) => seq === 1);
  }
  const now = turns?.length ?? 0;
  await guest.hear("turn", ({ turn }) => turn.turnNumber === now + 2);
  expect(host.messages.map(({ type }) => type)).not.toContain("turn");

  host.wantsMissingTurns = true;
  host.acknowledge(1);
  const { turn } = await host.hear("turn");
  const pieces = host.messages.filter((message) => message.type === "rejoin_chunk");
  for (const { turns, checksum } of pieces) expect(turnsChecksum(turns)).toBe(checksum);
  expect(pieces.findIndex(({ last }) => last)).toBe(pieces.length - 1);
  expect(pieces.at(-1)?.nextTurn).toBe(turn.turnNumber);
  expect(host.turns().map(({ intents }) => JSON.stringify(intents))).toEqual(
    turns?.texts().slice(0, turn.turnNumber + 1),
  );
});
