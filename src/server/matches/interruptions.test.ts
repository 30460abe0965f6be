/*
 * Checks what becomes of matches and their entry fees when the server restarts, the machine
 * sleeps, its clock changes or the database fails. Most tests let two clients join a match for 10
 * coins on a test server, disturb it, and compare balances: from 100 coins, 90 means a fee is
 * paid, and 110 that the pot of both fees is won. Failures are mocked on the prototypes of `Pot`
 * and `Journal`, so that they reach the objects the server makes itself. Two tests drive an
 * `Interruption` directly, with a faked clock.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import { generateID } from "../../protocol/generateID";
import type { GameConfig } from "../../protocol/match/gameConfig";
import { Pot } from "../coins/Pot";
import { Replays } from "../replay/Replays";
import { openTestServer, restart } from "../testing/openTestServer";
import { quickTimes } from "../testing/quickTimes";
import { TestClient } from "../testing/TestClient";
import { firstPrivateConfig } from "./lobby/privateConfig";
import { defaultMatchTimes, type MatchTimes } from "./MatchTimes";
import { Interruption } from "./turns/Interruption";
import { Journal } from "./turns/Journal";

// Spies on prototypes and faked clocks would otherwise last into the next test and its server.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** Opens a match for 10 coins, which two players join one after the other. */
async function openPaidMatch(
  times: Partial<MatchTimes> = {},
  configOf: (playerIds: string[]) => Partial<GameConfig> = () => ({}),
) {
  const matchTimes = { ...quickTimes, ...times };
  const server = await openTestServer({}, { matchTimes });
  const players = ["Red Fox", "Grey Owl"].map((name) => new TestClient(server.origin, name));
  for (const player of players) await player.signIn();
  const playerIds = players.map(({ persistentId }) => persistentId);
  // What `configOf` returns comes last, so it can replace the fee and everything else. It gets the
  // player ids because a match by invitation must list them.
  const config = { ...firstPrivateConfig, entryFee: 10, ...configOf(playerIds) };
  const gameID = generateID();
  const publicGameType = config.allowedPersistentIds ? undefined : "public_10";
  await server.backend.matches.create(gameID, { publicGameType, config });
  const reopen = async () => {
    await server.close();
    // The same folder brings back what was stored. The same port is needed because the clients
    // keep the origin of the first server.
    return restart(server.folder, { port: server.port, matchTimes });
  };
  const balances = () => Promise.all(players.map((player) => player.balance()));
  return { ...server, gameID, players, balances, reopen };
}

/** The same, but the match starts when both have joined. */
async function playPaidMatch(times: Partial<MatchTimes>) {
  const match = await openPaidMatch(times, () => ({ maxPlayers: 2 }));
  for (const player of match.players) await player.join(match.gameID);
  // Waits until some turns have been played, so that a restart finds a running match and not a
  // lobby.
  await match.players[0].receive("turn", ({ turn }) => turn.turnNumber > 5);
  return match;
}

test("a player who does not return to a lobby after a restart takes no part, and pays nothing", async () => {
  // As on a real server, missing players count as present for longer than matches wait for them.
  const match = await openPaidMatch({ lobby: 1000, absence: 2000, gathering: 500 });
  const { gameID, players, balances, reopen } = match;
  for (const player of players) await player.join(gameID);
  await reopen();
  await players[0].join(gameID);
  const { gameStartInfo } = await players[0].receive("start");
  expect(gameStartInfo.players).toHaveLength(1);
  // The second player had joined before the restart, so 100 shows that the fee has come back.
  expect(await balances()).toEqual([90, 100]);
});

describe("after a stop of the server", () => {
  /** The player who returns would win if the match was played out. */
  function mockReplays(winner: string) {
    // Names a winner only for a replay with `isPlayedOut`, which the referee sets when no
    // interruption has cut off the turns. Who gets coins thus shows whether the match went on. The
    // empty `unplaced` keeps the check of the spawn phase from returning fees.
    return vi.spyOn(Replays.prototype, "play").mockImplementation(async ({ isPlayedOut }) => ({
      outcome: isPlayedOut ? { winner: ["player", winner], allPlayersStats: {} } : undefined,
      hashes: new Map(),
      unplaced: [],
      teams: {},
      nations: new Map(),
      tookOver: [],
    }));
  }

  // After 3 minutes one returning player is enough to go on, after 4 minutes both must be back.
  // The winner then has 100 - 10 + 20 = 110 coins. In the other cases both fees are returned.
  test.each([
    { minutes: 3, returning: 0, coins: [100, 100] },
    { minutes: 4, returning: 1, coins: [100, 100] },
    { minutes: 3, returning: 1, coins: [110, 90] },
    { minutes: 4, returning: 2, coins: [110, 90] },
  ])("of $minutes minutes, $returning players return", async ({ minutes, returning, coins }) => {
    const match = await playPaidMatch({ emptiness: 3000, gathering: 1000 });
    const { gameID, players, balances, backend, reopen } = match;
    // The message came before the turns already received: `receive` also finds earlier messages.
    const { myClientID } = await players[0].receive("start");
    mockReplays(String(myClientID));
    await backend.matches.stop();
    // Makes the stop look minutes long without waiting: the time of the last turn is moved back
    // while the match is stopped, before the new server reads it.
    const lastTurnAt = Date.now() - minutes * 60_000;
    await backend.database.updateTable("matches").set({ lastTurnAt }).execute();
    await reopen();
    for (const player of players.slice(0, returning)) await player.rejoin(gameID, 0);
    if (coins[0] > 100) {
      // More than 12 turns beyond those the client already has prove that the match goes on. Then
      // all leave, since the referee decides a match without reports only once it is empty.
      const resumedFrom = players[0].turns().length;
      await players[0].receive("turn", ({ turn }) => turn.turnNumber > resumedFrom + 12);
      for (const player of players) player.leave();
    }
    await vi.waitFor(async () => expect(await balances()).toEqual(coins), 15_000);
  });
});

test("a match ends if the machine sleeps until pages have given up, and a player does not return", () => {
  // Only the two clocks are faked. They stand still until the test moves them, so the sleep has an
  // exact length.
  vi.useFakeTimers({ toFake: ["Date", "performance"] });
  const interruption = new Interruption(defaultMatchTimes, true);
  // No further call comes during the next 4 minutes, just as a sleeping machine would make none.
  interruption.update(5);
  vi.advanceTimersByTime(4 * 60_000);
  // The turn was being stored when the machine fell asleep.
  interruption.endTurn(6);
  expect(interruption.isGathering(1, 1)).toBe(true);
  vi.advanceTimersByTime(defaultMatchTimes.gathering);
  expect(interruption.isGathering(1, 1)).toBe(true);
  // The result is 6 and not 5, so the turn whose storing spanned the sleep still counts.
  expect(interruption).toMatchObject({ turnsBefore: 6, hasLostPlayers: true });
});

test("a player who returns and leaves again and again does not keep a match from ending", () => {
  vi.useFakeTimers({ toFake: ["Date", "performance"] });
  const interruption = new Interruption(defaultMatchTimes, true);
  interruption.begin(5, Date.now() - 4 * 60_000);
  // The 200 rounds of 5 s make 1000 s. The changing numbers of players must not start the wait
  // anew each time.
  for (let i = 0; i < 200; i++) {
    interruption.isGathering(1, 1);
    vi.advanceTimersByTime(5000);
    interruption.isGathering(2, 0);
  }
  expect(interruption.hasLostPlayers).toBe(true);
});

test("pages whose turns a restored backup does not have begin again, once", async () => {
  const { gameID, players, reopen } = await playPaidMatch({});
  const [player] = players;
  await reopen();
  // The page claims to have turn 1000, far more than this short match has played, as if the server
  // had lost the later ones.
  await player.rejoin(gameID, 1000);
  expect(player.messages.at(-1)).toMatchObject({ type: "desync", recoverable: true });
  // Without this, `receive` could find the start message from before the restart.
  player.messages.length = 0;
  await player.rejoin(gameID, 0);
  await player.receive("start");
  player.messages.length = 0;
  // The same claim a second time is answered with a start instead of another desync, or the page
  // would begin again without end.
  await player.rejoin(gameID, 1000);
  await player.receive("start");
});

test("pages that show a match begin again if a restored backup has only its lobby", async () => {
  const { gameID, players } = await openPaidMatch({ lobby: 60_000 });
  const [player] = players;
  await player.join(gameID);
  // A last turn of 1000 makes no sense while the match is still a lobby, so the page is told to
  // begin again, and then gets the lobby.
  await player.rejoin(gameID, 1000);
  await player.receive("desync");
  await player.rejoin(gameID, 0);
  await player.receive("lobby_snapshot");
});

test("a match starts although the database fails for a moment", async () => {
  const { gameID, players } = await openPaidMatch({}, () => ({ maxPlayers: 2 }));
  // Only the first call fails, so the match can start at a later attempt, and must still have both
  // players.
  vi.spyOn(Pot.prototype, "giveBack").mockRejectedValueOnce(new Error("The database restarts."));
  for (const player of players) await player.join(gameID);
  const { gameStartInfo } = await players[0].receive("start");
  expect(gameStartInfo.players).toHaveLength(2);
});

test("a player gets the entry fee back if the database has taken it, but its answer was lost", async () => {
  const { gameID, players } = await openPaidMatch({ lobby: 60_000 });
  const [player] = players;
  // Kept before the spy replaces it, so that the mock can still make the real payment.
  const { pay } = Pot.prototype;
  // An ordinary function, since `this` must be the pot on which the server calls it. The coins are
  // really taken before the error, so the server cannot tell from the error whether the player has
  // paid.
  vi.spyOn(Pot.prototype, "pay").mockImplementationOnce(async function (this: Pot, stake) {
    await pay.call(this, stake);
    throw new Error("The connection was lost.");
  });
  await player.join(gameID);
  expect(await player.receiveClose()).toMatchObject({ reason: "wallet_reserve_failed" });
  await vi.waitFor(async () => expect(await player.balance()).toBe(100), 5000);
});

test("a lobby starts in time, although the machine's clock is set back", async () => {
  const { gameID, players } = await openPaidMatch({ lobby: 1000 });
  for (const player of players) await player.join(gameID);
  // The clock goes back by one hour, with the start set for about 1 s after opening. `Countdown`
  // caps the start at the present time plus the lobby time, so about 1 s remains instead of more
  // than an hour.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() - 3_600_000 });
  // The faked date does not move by itself. This real interval moves it at about normal speed.
  const clock = setInterval(() => vi.advanceTimersByTime(100), 100);
  await players[0].receive("start").finally(() => clearInterval(clock));
});

describe("a match for two invited players", () => {
  const invite = (allowedPersistentIds: string[]) => ({
    allowedPersistentIds,
    prepaidEntry: true,
  });

  // Times given by a caller replace the default as a whole, so `patience` then comes from the
  // quick times.
  async function openDuel(times: Partial<MatchTimes> = { patience: 1000 }) {
    const duel = await openPaidMatch(times, invite);
    const pot = new Pot(duel.backend.database, duel.gameID);
    // Both fees are in the pot before anyone joins, so both balances are at 90 when a test begins.
    for (const { persistentId: playerId } of duel.players)
      await pot.pay({ playerId, purpose: "entry fee", coins: 10 });
    return duel;
  }

  // With 90 and 90 the match has begun and keeps both fees, even that of the player who never
  // came. With 100 and 100 it was called off and both fees were returned.
  test.each([
    { title: "begins if one of them never joins", coins: [90, 90] },
    { title: "is called off if one has waited and left", hasLeft: true, coins: [100, 100] },
    { title: "is called off after a restart", isRestarted: true, coins: [100, 100] },
  ])("$title", async ({ hasLeft, isRestarted, coins }) => {
    const { gameID, players, balances, reopen } = await openDuel();
    const [fox, owl] = players;
    if (hasLeft) {
      await owl.join(gameID);
      owl.leave();
    }
    // The restart comes before the first player joins, so the new server finds a duel in which
    // nobody has taken a seat.
    if (isRestarted) await reopen();
    await fox.join(gameID);
    if (coins[0] < 100) await fox.receive("start");
    else {
      const { reason } = await fox.receiveClose();
      expect(reason).toBe("game_ended: duel_aborted");
    }
    await vi.waitFor(async () => expect(await balances()).toEqual(coins), 5000);
  });

  test("is called off if one of them gives up while the database fails", async () => {
    const { backend, gameID, players, balances } = await openDuel({ absence: 300 });
    const [fox, owl] = players;
    const save = vi.spyOn(Journal.prototype, "save").mockRejectedValue(new Error("No answer"));
    for (const player of players) await player.join(gameID);
    // Waits until the match has tried to store its start, which fails. Only then does one player
    // leave, so the start is already decided but not yet stored.
    await vi.waitUntil(() => save.mock.calls.some(([, state]) => state.startInfo), 5000);
    owl.leave();
    const match = backend.matches.find(gameID);
    await vi.waitUntil(() => match?.seats.present().length === 1);
    // The database works again only when one player is left. The match must now notice this and
    // return the fees instead of starting with one.
    save.mockRestore();
    expect(await fox.receiveClose()).toMatchObject({ reason: "game_ended: duel_aborted" });
    await vi.waitFor(async () => expect(await balances()).toEqual([100, 100]), 5000);
  });
});
