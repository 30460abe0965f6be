/*
 * Tests over HTTP which records of single-player matches the archive accepts, and whose space they
 * use up. The first test posts valid and invalid records and reads one back. The second fills the
 * space that guests share on one IP address, then checks that they are refused while an account is
 * not.
 */
import { randomUUID } from "node:crypto";
import { expect, test, vi } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { buildGameRecord } from "../../../protocol/match/gameRecord";
import { GameType } from "../../../protocol/vocabulary";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { readMatchState } from "../../matches/turns/Journal";
import { openTestServer } from "../../testing/openTestServer";
import { quickTimes } from "../../testing/quickTimes";
import { TestClient } from "../../testing/TestClient";

test("the archive takes the record of one player, long or short, in one piece", async () => {
  const { origin } = await openTestServer();
  const player = { clientID: generateID(), username: "Fox" };
  // Each call draws a new game id, so that no case fails merely because an earlier one took its
  // id.
  const record = (players = [player]) =>
    buildGameRecord({
      gameID: generateID(),
      config: testGameConfig({ gameType: GameType.Singleplayer }),
      players,
      start: 0,
      end: 1000,
      turns: Array.from({ length: 3000 }, (_, turnNumber) => ({
        turnNumber,
        intents: [],
        hash: 0,
      })),
    });
  const long = record();
  // The first two records differ in length, as the second has no turns. The other three each have
  // one defect: a version of 81 characters, no player, or two players.
  const cases: [body: object, status: number][] = [
    [long, 200],
    [{ ...record(), turns: [] }, 200],
    [{ ...record(), version: "v".repeat(81) }, 400],
    [record([]), 400],
    [record([player, player]), 400],
  ];
  for (const [body, status] of cases) {
    const url = `${origin}/w0/api/archive_singleplayer_game`;
    expect((await fetch(url, { method: "POST", body: JSON.stringify(body) })).status).toBe(status);
  }
  // `fetch` unpacks gzip by itself, so both rounds must give the same turns, whichever form the
  // server sends.
  for (const encoding of ["gzip", "identity"]) {
    const headers = { "accept-encoding": encoding };
    const kept = await fetch(`${origin}/game/${long.info.gameID}`, { headers });
    expect((await kept.json()).turns).toEqual(long.turns);
  }
});

test("guests who fill the archive leave room for the accounts on their IP address", async () => {
  // Lets a match end soon after its only player has left, within the 5000 ms that `waitUntil`
  // allows below.
  const times = { ...quickTimes, emptiness: 100 };
  const { backend, origin } = await openTestServer({}, { matchTimes: times });
  const { accounts, archive } = backend;
  const accountId = await accounts.create("+989120000000");
  const send = async (persistentID: string) => {
    const gameID = generateID();
    const record = buildGameRecord({
      gameID,
      config: testGameConfig({ gameType: GameType.Singleplayer }),
      players: [{ clientID: generateID(), username: "Fox", persistentID }],
      start: 0,
      end: 1000,
      turns: [],
    });
    const url = `${origin}/w0/api/archive_singleplayer_game`;
    const { status } = await fetch(url, { method: "POST", body: JSON.stringify(record) });
    // The status alone would not show whether a refused record was stored nevertheless.
    return { status, isKept: (await archive.find(gameID)) !== undefined };
  };
  const playPrivately = async () => {
    const gameID = generateID();
    const player = new TestClient(origin, "Red Fox");
    await player.signIn();
    await player.post("create_game", gameID);
    await player.join(gameID);
    await player.post("start_game", gameID);
    await player.receive("turn");
    player.leave();
    const isOver = async () => !(await readMatchState(backend.database, gameID))?.state;
    await vi.waitUntil(isOver, 5000);
    return (await archive.find(gameID)) !== undefined;
  };

  // No account has this random id, so `ownerOf` falls back to the IP address.
  const guestId = randomUUID();
  expect(await send(guestId)).toEqual({ status: 200, isKept: true });
  expect(await playPrivately()).toBe(true);
  // Large steps fill most of the space quickly, and small ones fill the rest. If 250,050 bytes
  // were free, two large steps would leave 50,050, and 500 small ones would leave 50, too few for
  // a record.
  while (await archive.reserveSpace("127.0.0.1", 100_000)) {}
  while (await archive.reserveSpace("127.0.0.1", 100)) {}
  expect(await send(guestId)).toEqual({ status: 429, isKept: false });
  expect(await playPrivately()).toBe(false);
  // The account's space is counted under its id, so the full IP address does not matter.
  expect(await send(accountId)).toEqual({ status: 200, isKept: true });
});
