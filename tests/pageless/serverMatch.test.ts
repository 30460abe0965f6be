/*
 * Private matches are played here from the lobby to the stored record, with clients that talk to a
 * server over HTTP and sockets. The helpers build on each other: one fills a lobby, the next
 * starts its match, and a third waits until clients have received a given turn. Tests then compare
 * the turns, closings and records that the clients get. Some tests open the server inside the test
 * process, to change its state directly, while others start a separate process that they can kill.
 * The last two need a PostgreSQL server that the tests can control, and are skipped without one.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { sql } from "kysely";
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { CLIENT_CAPABILITIES } from "../../src/protocol/connection/connection";
import { generateID } from "../../src/protocol/generateID";
import { GameMapType } from "../../src/protocol/maps";
import { buildGameRecord } from "../../src/protocol/match/gameRecord";
import { openDatabase, postgresAt, reserveConnections } from "../../src/server/data/openDatabase";
import { WorkerLock } from "../../src/server/data/WorkerLock";
import { Replays } from "../../src/server/replay/Replays";
import { databases } from "../../src/server/testing/databases";
import { openTestServer, restart } from "../../src/server/testing/openTestServer";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { SimulatedPage } from "../../src/server/testing/SimulatedPage";
import { kill, startProcess } from "../../src/server/testing/serverProcess";
import { TestClient } from "../../src/server/testing/TestClient";
import { testGameConfig } from "../../src/simulation/testing/testConfig";
import { localMaps } from "../../tools/match/localMaps";
import { postgresControl, startPostgres } from "./postgres";

/**
 * The first name becomes the host, who must create the game before anyone can join it. Players
 * join one after another, so `ids[i]` is the client ID of `players[i]`, which the tests rely on.
 */
async function openLobby(origin: string, names = ["Red Fox", "Blue Fox"]) {
  const gameID = generateID();
  const players = names.map((name) => new TestClient(origin, name));
  const ids: string[] = [];
  for (const player of players) {
    await player.signIn();
    if (player === players[0]) expect(await player.post("create_game", gameID)).toBe(200);
    await player.join(gameID);
    ids.push((await player.receive("lobby_identity")).myClientID);
  }
  return { gameID, players, ids };
}

/**
 * Returns only after each player has received "start", so tests can send orders for the running
 * match at once.
 */
async function openMatch(origin: string, names?: string[]) {
  const lobby = await openLobby(origin, names);
  expect(await lobby.players[0].post("start_game", lobby.gameID)).toBe(200);
  for (const player of lobby.players) await player.receive("start");
  return lobby;
}

/**
 * Turn numbers start at 0, so a client that has received turn 9 holds ten turns.
 */
async function receiveTurn(players: readonly TestClient[], turnNumber: number) {
  for (const player of players) {
    await player.receive("turn", ({ turn }) => turn.turnNumber === turnNumber);
  }
}

test("players meet in a private lobby and play the same turns", async () => {
  const { origin } = await openTestServer();
  const { gameID, players, ids } = await openLobby(origin);
  const [host, guest] = players;
  const { lobby } = await host.receive(
    "lobby_snapshot",
    ({ lobby }) => lobby.clients?.length === 2,
  );
  expect(lobby).toMatchObject({ gameID, lobbyCreatorClientID: ids[0] });

  // The guest's 9 bots must have no effect, so the match starts with the host's 7. Waiting for the
  // timer value of 30 proves that it was set before the next order leaves it out.
  host.order({ type: "update_game_config", config: { bots: 7, maxTimerValue: 30 } });
  guest.order({ type: "update_game_config", config: { bots: 9 } });
  await host.receive("lobby_info", ({ lobby }) => lobby.gameConfig?.maxTimerValue === 30);
  host.order({ type: "update_game_config", config: { infiniteGold: true, entryFee: 5 } });

  expect(await guest.post("start_game", gameID)).toBe(403);
  expect(await host.post("start_game", gameID)).toBe(200);
  await guest.receive("prestart");
  const { myClientID, gameStartInfo } = await guest.receive("start");
  expect(myClientID).toBe(ids[1]);
  expect(gameStartInfo.config).toMatchObject({ bots: 7, infiniteGold: true });
  // The timer must be gone, because the host's second order didn't repeat it, although the bots
  // from the first order stay. The entry fee must not get into the config at all.
  expect(gameStartInfo.config.maxTimerValue ?? gameStartInfo.config.entryFee).toBeUndefined();
  expect(gameStartInfo.players).toEqual([
    { clientID: ids[0], username: "Red Fox", isLobbyCreator: true },
    { clientID: ids[1], username: "Blue Fox" },
  ]);

  // Players can't mark each other as disconnected. If this order were passed on under the guest's
  // ID, the count below would be 31 instead of 30.
  guest.order({ type: "mark_disconnected", clientID: ids[0], isDisconnected: true });
  for (let tile = 0; tile < 30; tile++) guest.order({ type: "spawn", tile });
  host.order({ type: "spawn", tile: 99 });
  await receiveTurn(players, 9);
  const turns = guest.turns().slice(0, 10);
  const orders = turns.flatMap(({ intents }) => intents);
  expect(orders.filter(({ clientID }) => clientID === ids[1])).toHaveLength(30);
  expect(orders).toContainEqual({ type: "spawn", tile: 99, clientID: ids[0] });
  // The guest's 30 orders can't all fit into one turn of at most 21, so the server must spread
  // them over at least two turns without losing one.
  expect(Math.max(...turns.map(({ intents }) => intents.length))).toBeLessThanOrEqual(21);
  expect(host.turns().slice(0, 10)).toEqual(turns);
});

test("a socket cannot switch to another player", async () => {
  const { origin } = await openTestServer();
  const { gameID, players } = await openLobby(origin);
  const [host, guest] = players;
  // The token is a real one for the host, but it is sent through the socket on which the guest has
  // joined. The server must close that socket instead of changing its player.
  const body = JSON.stringify({ persistentId: host.persistentId });
  const reply = await fetch(`${origin}/auth/guest/token`, { method: "POST", body });
  guest.send({
    type: "rejoin",
    gameID,
    lastTurn: 0,
    token: (await reply.json()).jwt,
    capabilities: CLIENT_CAPABILITIES,
    protocolVersion: "1",
    clientVersion: "DEV",
    platform: "web",
    flavor: "web",
    connectionAttemptId: "one",
  });
  expect(await guest.receiveClose()).toEqual({ code: 1002, reason: "unauthorized" });
});

test("absent players are marked, kicked players stay out, and only the host can pause", async () => {
  // `absence` comes after the spread, so it replaces the value from `quickTimes`, and the other
  // times stay quick.
  const matchTimes = { ...quickTimes, absence: 1000 };
  const { origin } = await openTestServer({}, { matchTimes });
  const { gameID, players, ids } = await openMatch(origin, ["Red Fox", "Blue Fox", "Grey Fox"]);
  const [host, guest, third] = players;

  third.drop();
  const absence = { type: "mark_disconnected", clientID: ids[2], isDisconnected: true } as const;
  await guest.receive("turn", ({ turn }) => turn.intents.some(({ type }) => type === absence.type));
  // Compares the orders of all turns so far, so the mark must come exactly once and nothing else
  // may come with it.
  expect(guest.turns().flatMap(({ intents }) => intents)).toEqual([absence]);
  // The number of turns that the client holds is also the number of the first one it lacks. The
  // mark was sent while it was away, so it must get that turn now.
  await third.rejoin(gameID, third.turns().length);
  const isBack = { ...absence, isDisconnected: false };
  await third.receive("turn", ({ turn }) => turn.intents.length > 0);
  expect(third.turns().flatMap(({ intents }) => intents)).toEqual([absence, isBack]);

  // Only the host's order may work. If the guest could kick the host, the host's orders below
  // would fail.
  guest.order({ type: "kick_player", target: ids[0] });
  host.order({ type: "kick_player", target: ids[2] });
  expect(await third.receiveClose()).toEqual({ code: 1002, reason: "player_not_in_game" });
  await third.join(gameID);
  expect(await third.receiveClose()).toEqual({ code: 1002, reason: "player_not_in_game" });

  guest.order({ type: "toggle_pause", paused: true });
  host.order({ type: "toggle_pause", paused: true });
  await guest.receive("heartbeat");
  // The last turn before the pause holds the host's order. As turns count from 0, this length is
  // also the number of the turn that will end the pause.
  const pause = guest.turns().length;
  expect(guest.turns()[pause - 1].intents).toContainEqual({
    type: "toggle_pause",
    paused: true,
    clientID: ids[0],
  });
  // These 400 orders wait during the pause. The order to go on is sent last, but must come first
  // in the next turn, ahead of all of them.
  for (let tile = 0; tile < 400; tile++) host.order({ type: "spawn", tile });
  host.order({ type: "toggle_pause", paused: false });
  await receiveTurn([guest], pause);
  expect(guest.turns()[pause].intents[0]).toMatchObject({ paused: false, clientID: ids[0] });

  host.order({ type: "toggle_pause", paused: true });
  // Asks for a turn after `pause`, because the order of the first pause, in turn `pause - 1`,
  // would match too.
  const { turn } = await guest.receive(
    "turn",
    ({ turn: { turnNumber, intents } }) =>
      turnNumber > pause && intents.some((intent) => "paused" in intent && intent.paused),
  );
  // No more turns come during the pause until the host drops. The server must then end the pause
  // itself, under the host's ID, or the others would be stuck.
  const nextPause = turn.turnNumber + 1;
  host.drop();
  await receiveTurn([guest], nextPause);
  expect(guest.turns()[nextPause].intents[0]).toMatchObject({ paused: false, clientID: ids[0] });
});

test("more than half of the players decide about hashes and winners", async () => {
  const { origin, backend } = await openTestServer();
  const { gameID, players, ids } = await openMatch(origin, ["Red Fox", "Blue Fox", "[ab] Fox"]);
  const [host, guest, third] = players;
  await receiveTurn(players, 20);
  // The third player reports turn 20 before turn 10. The others agree on hash 1 for turn 10, and 2
  // of 3 is more than half, so the 3 is wrong there.
  for (const turnNumber of [20, 10]) third.send({ type: "hash", turnNumber, hash: 3 });
  for (const player of [host, guest]) player.send({ type: "hash", turnNumber: 10, hash: 1 });
  expect(await third.receive("desync")).toMatchObject({
    turn: 10,
    correctHash: 1,
    yourHash: 3,
    clientsWithCorrectHash: 2,
    totalActiveClients: 3,
  });
  // A record of a single-player game that carries the ID of the running match must be refused with
  // 409, so that it can't take the place of the real record.
  const forged = buildGameRecord({
    gameID,
    config: testGameConfig(),
    players: [{ clientID: ids[0], username: "Red Fox" }],
    start: 0,
    end: 1000,
    turns: [],
  });
  const upload = `${origin}/w0/api/archive_singleplayer_game`;
  const answer = await fetch(upload, { method: "POST", body: JSON.stringify(forged) });
  expect(answer.status).toBe(409);
  // After the rejoin, the client has a new state, and only its new hashes count.
  await third.rejoin(gameID, 0);
  for (const player of players) player.send({ type: "hash", turnNumber: 20, hash: 1 });

  // All reports have the same statistics and digest, so they differ only in the winner and in the
  // report ID, which is unique for each player.
  const report = (player: TestClient, winner: string) => {
    const reportId = `${gameID}:${player.persistentId}`;
    const allPlayersStats = { [ids[0]]: { gold: ["5"] } };
    const digest = { outcomeDigest: "outcome-0", gameEndTick: 10 };
    player.send({
      type: "winner",
      winner: ["nation", winner],
      allPlayersStats,
      reportId,
      ...digest,
    });
  };
  // After two reports, Persia and Rome have one vote each, and 1 of 3 is not enough. The guest's
  // report gives Persia 2 of 3, which confirms it and rejects Rome.
  report(host, "Persia");
  report(third, "Rome");
  await third.receive("winner_ack", ({ state }) => state === "received");
  report(guest, "Persia");
  await host.receive("winner_ack", ({ state }) => state === "confirmed");
  await third.receive("winner_ack", ({ state }) => state === "rejected");
  expect(third.messages.filter(({ type }) => type === "desync")).toHaveLength(1);

  // Ends the match directly on the server. The record is requested only after the host's socket
  // has closed with "game_ended".
  const match = backend.matches.find(gameID);
  if (match) match.isOver = true;
  expect(await host.receiveClose()).toEqual({ code: 1002, reason: "game_ended" });
  const record = await (await fetch(`${origin}/game/${gameID}`)).json();
  expect(record).toMatchObject({ gitCommit: "DEV", info: { winner: ["nation", "Persia"] } });
  expect(record.info.players[2]).toMatchObject({ username: "[ab] Fox", clanTag: "AB" });
  // The token route takes a persistent ID as the proof of who a player is, so the public record
  // must not show it.
  expect(JSON.stringify(record)).not.toContain(host.persistentId);
});

test("a replay decides when two players disagree about a hash", async () => {
  await localMaps(GameMapType.TheBox);
  const { origin } = await openTestServer({}, { siteFolders: ["public"] });
  const { gameID, players } = await openLobby(origin);
  const [host, guest] = players;
  host.order({ type: "update_game_config", config: { gameMap: GameMapType.TheBox, bots: 0 } });
  await host.receive("lobby_info");
  expect(await host.post("start_game", gameID)).toBe(200);
  // The page computes the real hashes for the host. The guest's made-up hash then makes it one
  // against one, which is no majority, so the server has to find the right hash itself.
  const page = await SimulatedPage.open(host);
  await receiveTurn(players, 10);
  guest.send({ type: "hash", turnNumber: 10, hash: 1 });
  expect(await guest.receive("desync")).toMatchObject({ correctHash: page.hashes.get(10) });
  expect(host.messages.some(({ type }) => type === "desync")).toBe(false);
});

test("a victory before a restart is still recorded at the end of the match", async () => {
  const { folder, origin, close } = await openTestServer();
  const { gameID, players, ids } = await openMatch(origin);
  await receiveTurn(players, 3);
  await close();

  const winner = ["player", ids[0]];
  const finding = { outcome: { winner, allPlayersStats: {} }, tookOver: [] };
  // Replaces the method on the prototype before the restart, so that the new server uses the
  // prepared outcome instead of simulating the match.
  const replay = vi.spyOn(Replays.prototype, "play").mockResolvedValue(finding as never);
  onTestFinished(() => replay.mockRestore());
  // The same port keeps `origin` valid for the requests below.
  const { backend } = await restart(folder, { port: Number(new URL(origin).port) });
  const match = backend.matches.find(gameID);
  if (match) match.isOver = true;
  // The record may not be there yet or may lack its winner. Each failed request or comparison is
  // repeated, for up to 5 seconds.
  await vi.waitFor(async () => {
    const { info } = await (await fetch(`${origin}/game/${gameID}`)).json();
    expect(info.winner).toEqual(winner);
  }, 5000);
});

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("the next process of the same build resumes a match", async () => {
    // Called once for the whole test, so that all three servers get the same options and thus the
    // same database.
    const sharedDatabase = serverOptions();
    const { folder, origin, close } = await openTestServer({}, {}, sharedDatabase);
    const { gameID, players, ids } = await openMatch(origin);
    players[0].order({ type: "spawn", tile: 5 });
    await receiveTurn(players, 3);
    await close();

    const port = Number(new URL(origin).port);
    const second = await restart(folder, { port }, sharedDatabase);
    for (const player of players) await player.rejoin(gameID, player.turns().length);
    players[1].order({ type: "spawn", tile: 6 });
    await receiveTurn(players, 25);
    const orders = players[0].turns().flatMap(({ intents }) => intents);
    // Tile 5 comes from the first player before the restart, and tile 6 from the second one after
    // it. Exact equality shows that the restart neither loses nor repeats an order.
    expect(orders).toEqual([5, 6].map((tile, i) => ({ type: "spawn", tile, clientID: ids[i] })));
    await second.close();

    // Another build may compute a match differently, so it must end the match instead of resuming
    // it.
    await restart(folder, { port, gitCommit: "another" }, sharedDatabase);
    await players[0].rejoin(gameID, 0);
    expect(await players[0].receiveClose()).toEqual({ code: 1002, reason: "game_ended" });
  });
});

test("a match that was being deleted when the server was killed is not resumed", async () => {
  const { backend, close, folder } = await openTestServer();
  await backend.matches.create("OldFoxes", { config: testGameConfig() });
  // Together with the update below, this leaves a match row in the state of an unfinished
  // deletion, and one turn that the next start must remove. The update has no condition, as this
  // is the only match.
  const match = { gameId: "OldFoxes", turnNumber: 5, intents: "[]" };
  await backend.database.insertInto("matchTurns").values(match).execute();
  await backend.database.updateTable("matches").set({ state: "", turnLimit: 20 }).execute();
  await close();
  const { database, matches } = (await restart(folder)).backend;
  expect(matches.find("OldFoxes")).toBeUndefined();
  expect(await matches.reasonForMissing("OldFoxes")).toBe("game_ended");
  expect(await database.selectFrom("matchTurns").selectAll().execute()).toEqual([]);
});

test("a killed server has stored every turn that it had sent", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const first = await startProcess(folder, { PORT: "0" });
  const { gameID, players } = await openMatch(first.origin);
  let tile = 0;
  // Both players send orders every 7 ms, so that the kill hits a busy server. Each order has its
  // own tile, so a lost or swapped one shows up in the comparison.
  const play = setInterval(() => {
    for (const player of players) player.order({ type: "spawn", tile: tile++ });
  }, 7);
  await receiveTurn(players, 15);
  await kill(first);
  clearInterval(play);
  // These turns must be read before the players rejoin from turn 0, as they show what the killed
  // server had sent.
  const turnsBefore = players.map((player) => player.turns());

  const second = await startProcess(folder, { PORT: new URL(first.origin).port });
  onTestFinished(() => kill(second));
  for (const player of players) await player.rejoin(gameID, 0);
  await receiveTurn(players, turnsBefore[0].length + 40);
  const [turns, others] = players.map((player) => player.turnsSinceStart());
  for (const before of turnsBefore) expect(turns.slice(0, before.length)).toEqual(before);
  // One client may be some turns ahead. With 60 and 58 turns, both slices end at 58.
  expect(others.slice(0, turns.length)).toEqual(turns.slice(0, others.length));
});

test("turns that cannot be stored are sent later, and /health reports the problem", async () => {
  const { backend, origin } = await openTestServer();
  const { players } = await openMatch(origin);
  await receiveTurn(players, 3);
  const askHealth = () => fetch(`${origin}/health`);
  expect(await (await askHealth()).json()).toMatchObject({ status: "ok", matches: 1, players: 2 });
  // SQLite now refuses to write on this connection but still reads, so new turns can't be stored.
  await sql`PRAGMA query_only = ON`.execute(backend.database);
  players[0].order({ type: "spawn", tile: 5 });
  await vi.waitUntil(async () => !(await askHealth()).ok, 5000);
  await sql`PRAGMA query_only = OFF`.execute(backend.database);
  // The order was given while storing failed. It must reach the other player after all, once
  // writing works again.
  await players[1].receive("turn", ({ turn }) => turn.intents.length > 0);
  expect(backend.matches.maxTurnDelayMs).toBeGreaterThan(50);
});

test.skipIf(!postgresControl)(
  "a match stays with its process while PostgreSQL restarts, until the process is killed",
  async () => {
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const postgres = startPostgres();
    const env = { DATABASE_URL: postgres.url };
    const first = await startProcess(folder, { ...env, PORT: "0" });
    const { gameID, players } = await openMatch(first.origin);
    postgres.restart();
    players[0].order({ type: "spawn", tile: 5 });
    await receiveTurn(players, 20);

    // The second process must not use the match or the port until the first has ended.
    const second = startProcess(folder, { ...env, PORT: new URL(first.origin).port });
    await receiveTurn(players, 70);
    await kill(first);
    onTestFinished(async () => kill(await second));
    await second;
    const before = players[0].turns();
    await players[0].rejoin(gameID, 0);
    expect(players[0].turnsSinceStart().slice(0, before.length)).toEqual(before);
  },
);

test.skipIf(!postgresControl)(
  "neither slow queries nor a lost connection stop the queries of matches",
  async () => {
    const { url } = startPostgres();
    const lock = new WorkerLock(url, [0], 1, () => {});
    const dialect = await postgresAt(url, lock);
    const database = await openDatabase(dialect);
    const matchDatabase = reserveConnections(database, dialect);
    // Ends each database connection that holds or awaits an advisory lock.
    const cutConnection = sql`SELECT pg_terminate_backend(pid) FROM pg_locks WHERE locktype = 'advisory'`;
    let slowQueries: Promise<unknown>[] = [];
    // The transaction keeps `accounts` locked, so the 20 queries must wait until it ends. Awaiting
    // them inside would block forever. Meanwhile 300 queries run on the reserved connections, one
    // after another, although connections are being cut.
    await matchDatabase.transaction().execute(async (transaction) => {
      await sql`LOCK TABLE accounts`.execute(transaction);
      slowQueries = Array.from({ length: 20 }, () =>
        database.selectFrom("accounts").selectAll().execute(),
      );
      for (let i = 0; i < 300; i++) await cutConnection.execute(matchDatabase);
    });
    await Promise.all(slowQueries);
    await matchDatabase.destroy();
    await database.destroy();
  },
);
