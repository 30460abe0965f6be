/*
 * Checks that coins stay correct when servers stop, matches cannot go on, or requests overlap. New
 * wallets hold 100 coins and a match costs 10, so most tests compare a balance with 90 during the
 * match and 100 after a refund. The crash test uses separate server processes that can be killed,
 * while the other server tests run theirs in this process, where they can reach the backend and
 * replace methods. The last two work directly on ledger and pot, with a PostgreSQL server of their
 * own, and repeat each race many times.
 */
import { randomUUID } from "node:crypto";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../../src/protocol/generateID";
import { GameMapType } from "../../src/protocol/maps";
import type { GameConfig } from "../../src/protocol/match/gameConfig";
import { GameMode, GameType, PlayerType, UnitType } from "../../src/protocol/vocabulary";
import { Accounts } from "../../src/server/accounts/Accounts";
import { FormerGuests } from "../../src/server/accounts/FormerGuests";
import { Tokens } from "../../src/server/accounts/Tokens";
import { Ledger } from "../../src/server/coins/Ledger";
import { Pot } from "../../src/server/coins/Pot";
import { openDatabase, postgresAt } from "../../src/server/data/openDatabase";
import { WorkerLock } from "../../src/server/data/WorkerLock";
import { Replays } from "../../src/server/replay/Replays";
import { replayMatch } from "../../src/server/replay/replayMatch";
import { openTestServer, restart } from "../../src/server/testing/openTestServer";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { SimulatedPage } from "../../src/server/testing/SimulatedPage";
import { kill, startProcess } from "../../src/server/testing/serverProcess";
import { TestClient } from "../../src/server/testing/TestClient";
import { testGameConfig } from "../../src/simulation/testing/testConfig";
import { localMaps } from "../../tools/match/localMaps";
import { postgresControl, startPostgres } from "./postgres";

/**
 * One player can kill the other soon. The match ends after 2100 turns, which leaves enough time to
 * take over a nation before that, even if the pages lag behind on a busy machine.
 */
const config: GameConfig = {
  ...testGameConfig({ gameMap: GameMapType.TheBox, gameType: GameType.Public }),
  nations: 1,
  infiniteGold: true,
  infiniteTroops: true,
  instantBuild: true,
  maxTimerValue: 3,
  entryFee: 10,
};

/** PostgreSQL is only tested if TEST_DATABASE_URL names a server. */
const { TEST_DATABASE_URL } = process.env;
/**
 * With SQLite, the url is undefined and the data has to come from the folder that all starts of
 * the server share.
 */
const stores = [
  { database: "SQLite", url: undefined },
  ...(TEST_DATABASE_URL ? [{ database: "PostgreSQL", url: TEST_DATABASE_URL }] : []),
];

test.each(stores)(
  "two crashes of the server lose no coins and no turns ($database)",
  async ({ url }) => {
    await localMaps(config.gameMap);
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const gameID = generateID();
    const env = { PORT: "0", DATABASE_URL: url, TURN_MS: "10", LOBBY_SECONDS: "1" };
    // In this tier, a match starts only with two players.
    const lobby = JSON.stringify({ gameID, publicGameType: "public_3000", config });
    // TEST_LOBBY is only given to the first process. After a crash the lobby is not passed again,
    // so the match must come from what was stored.
    let server = await startProcess(folder, { ...env, TEST_LOBBY: lobby });
    // The function reads the variable when the test ends, so it stops the latest process, not the
    // first. Such hooks run in reverse order, so the server is gone before its folder is deleted.
    onTestFinished(() => kill(server));
    // Uses players and pages, which are declared further down, so it must not be called before
    // both exist.
    const crash = async () => {
      await kill(server);
      // Takes the port of the killed server, since the clients keep using the origin they were
      // created with.
      server = await startProcess(folder, { ...env, PORT: new URL(server.origin).port });
      // Each page says how many turns it already has, so that the server can continue from there
      // without a gap.
      for (const [i, player] of players.entries()) await player.rejoin(gameID, pages[i].turns);
    };

    const [attacker, victim, guest] = ["Red Fox", "Blue Fox", "Grey Fox"].map(
      (name) => new TestClient(server.origin, name),
    );
    for (const player of [attacker, victim, guest]) await player.signIn();
    await guest.join(gameID);
    // The entry fee is taken on joining, 100 − 10, and must come back when the guest leaves the
    // lobby.
    expect(await guest.balance()).toBe(90);
    guest.leave();
    await vi.waitFor(async () => expect(await guest.balance()).toBe(100), 10_000);

    const players = [attacker, victim];
    for (const player of players) await player.join(gameID);
    const pages = await Promise.all(players.map((player) => SimulatedPage.open(player)));
    const [{ runner }] = pages;
    const [home, target] = [runner.game.ref(300, 300), runner.game.ref(420, 300)];
    attacker.order({ type: "spawn", tile: home });
    victim.order({ type: "spawn", tile: target });
    let isVictimBack = false;
    // The schedule follows the turns of the first page, not the clock. The silo is ordered at turn
    // 310, and bombs at the six turns 380, 400 and so on up to 480. Attacks come every 20 turns,
    // pause after turn 340, and go on once the victim is back.
    pages[0].onTurn = () => {
      const { turns } = pages[0];
      if (turns === 310)
        attacker.order({ type: "build_unit", unit: UnitType.MissileSilo, tile: home });
      if (turns > 360 && turns < 500 && turns % 20 === 0) {
        attacker.order({ type: "build_unit", unit: UnitType.HydrogenBomb, tile: target });
      }
      // On a busy machine, the attacker would otherwise win before the victim can buy a nation.
      const mayExpand = turns < 360 || isVictimBack;
      if (turns % 20 === 0 && mayExpand) {
        attacker.order({ type: "attack", targetID: null, troops: null });
      }
    };

    // By now the silo has been ordered, but the fight is not over, so the restarted server has to
    // restore a match with orders in it.
    await vi.waitFor(() => expect(pages[0].turns).toBeGreaterThan(320), 30_000);
    await crash();

    // The dead player buys the only nation. A second purchase is refused.
    await vi.waitFor(() => expect(pages[1].me.isAlive()).toBe(false), 30_000);
    const nation = runner.game.allPlayers().find((player) => player.type() === PlayerType.Nation);
    const assumeNation = (idempotencyKey: string) =>
      victim.send({ type: "assume_nation", nationId: nation?.id(), idempotencyKey });
    assumeNation("one");
    await vi.waitFor(() => expect(pages[1].me.isAlive()).toBe(true), 30_000);
    isVictimBack = true;
    // Repeats the first purchase with its key. This must neither cost coins again nor cause an
    // error; the refusal below belongs to the new key "two".
    assumeNation("one");
    assumeNation("two");
    expect((await victim.receive("error")).error).toBe("reincarnate.already_used");

    await attacker.receive("winner_ack");
    // The winner is confirmed, but the payout may still be open. The new process then has to
    // finish it, once and not twice.
    await crash();
    const path = `/wallet/match-completion-status?matchId=${gameID}`;
    await vi.waitFor(
      async () => expect(await attacker.ask(path)).toMatchObject({ outcome: "settled" }),
      { timeout: 60_000, interval: 200 },
    );
    // All three began with 100 coins. The winner ends 10 above that after paying the fee, and the
    // victim has paid for the nation as well as the fee. A double charge or a double payout would
    // change these sums.
    expect(await attacker.balance()).toBe(110);
    expect(await victim.balance()).toBe(70);
    expect(await guest.balance()).toBe(100);
    // One page may be ahead of the other, so only the first 90 hashes of each are compared.
    const hashes = pages.map((page) => [...page.hashes].slice(0, 90));
    expect(hashes[0]).toEqual(hashes[1]);
    expect(
      players.flatMap(({ messages }) => messages.filter(({ type }) => type === "desync")),
    ).toEqual([]);
  },
  180_000,
);

test.each([
  { change: "another build", gitCommit: "another" },
  { change: "a much newer build", gitCommit: "another", state: "{}" },
  { change: "another number of workers", numWorkers: "1" },
])("a match that $change cannot resume returns the entry fee", async (next) => {
  const { gitCommit, state, numWorkers } = next;
  const { folder, origin, backend, close } = await openTestServer();
  // With two workers, this id belongs to the second.
  const gameID = "TwoFoxes";
  // A full lobby starts the match at once.
  const lobby = { publicGameType: "public_10", config: { ...config, maxPlayers: 1 } } as const;
  await backend.matches.create(gameID, lobby);
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(gameID);
  await player.receive("start");
  expect(await player.balance()).toBe(90);
  // There is only one match in this database, so the update needs no condition. It replaces the
  // stored state with an empty object.
  if (state) await backend.database.updateTable("matches").set({ state }).execute();
  await close();

  // In the cases without numWorkers this is undefined, which removes the variable for the test.
  vi.stubEnv("NUM_WORKERS", numWorkers);
  onTestFinished(() => void vi.unstubAllEnvs());
  // Keeps the port, so that the client can go on using its origin. The commit is only passed in
  // the cases that change it.
  await restart(folder, { port: Number(new URL(origin).port), ...(gitCommit && { gitCommit }) });
  // There is no waiting here: the refund must be complete when the restart returns.
  expect(await player.balance()).toBe(100);
  const path = `/wallet/match-completion-status?matchId=${gameID}`;
  expect(await player.ask(path)).toMatchObject({ outcome: "refunded_void" });
});

test("a player who does not return to a lobby after a restart gets the fee back", async () => {
  const { folder, origin, backend, close } = await openTestServer();
  const gameID = generateID();
  await backend.matches.create(gameID, { publicGameType: "public_3000", config });
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(gameID);
  expect(await player.balance()).toBe(90);
  await close();

  const matchTimes = { ...quickTimes, absence: 1000 };
  // The player does not connect again. The short absence time lets the server give up the seat
  // well within the 5 seconds of the wait below.
  await restart(folder, { port: Number(new URL(origin).port), matchTimes });
  await vi.waitFor(async () => expect(await player.balance()).toBe(100), 5000);
});

test("when no replay works, the page of the winner is told that the fee was returned", async () => {
  // Replaces the method on the prototype before the server opens, so that it also applies to the
  // instance that the server makes for itself.
  const replay = vi.spyOn(Replays.prototype, "play").mockRejectedValue(new Error("No map"));
  onTestFinished(() => replay.mockRestore());
  const { origin, backend } = await openTestServer();
  const gameID = generateID();
  const lobby = { publicGameType: "public_10", config: { ...config, maxPlayers: 1 } } as const;
  await backend.matches.create(gameID, lobby);
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(gameID);
  const { myClientID } = await player.receive("start");
  const report = { winner: ["player", myClientID], allPlayersStats: {}, outcomeDigest: "digest" };
  // Sends the same report, with the same reportId, until the test ends, as a page does that waits
  // for its answer. The wait below passes over acknowledgements with another status and ends at
  // the one that names the refund.
  const repeat = setInterval(
    () => player.send({ type: "winner", reportId: "one", gameEndTick: 1, ...report }),
    100,
  );
  onTestFinished(() => clearInterval(repeat));
  await player.receive("winner_ack", ({ matchStatus }) => matchStatus === "refunded_void");
  expect(await player.balance()).toBe(100);
});

test.each([
  { kind: "match", rules: {}, winner: ["nation", expect.any(String)], podium: [null] },
  // Only the leading bot has a place, so that the best human does not get the first.
  {
    kind: "match of bots",
    rules: { nations: "disabled", bots: 5 },
    winner: ["nation", expect.any(String)],
    podium: [null],
  },
  // A nation of the red team has the most land, but the blue team has more land in total.
  {
    kind: "match of teams",
    rules: { gameMode: GameMode.Team, playerTeams: 2, nations: 6 },
    winner: ["team", "Blue"],
    podium: [null, null, null],
  },
] as const)("a $kind without living players is won by the leader", async (match) => {
  const { rules, winner, podium } = match;
  await localMaps(config.gameMap);
  // The only human never gives an order, since the list of turns is empty, and so never has any
  // land.
  const players = [{ clientID: "left1234", username: "Red Fox" }];
  const gameConfig = { ...config, ...rules };
  const startInfo = { gameID: "LeftFoxy", lobbyCreatedAt: 0, config: gameConfig, players };
  // Only one turn is given, but isPlayedOut lets the replay run on until there is a winner.
  const task = { startInfo, turns: [], numTurns: 1, isPlayedOut: true };
  const { outcome } = await replayMatch({ ...task, siteFolders: ["public"] });
  expect(outcome?.winner).toEqual(winner);
  expect(outcome?.podium).toEqual(podium);
  // The match must end soon after it is clear that no human is left, not when its timer runs out.
  expect(outcome?.gameEndTick).toBeLessThan(400);
});

/** A real server, since only its transactions run at the same time. */
async function openWalletsOnPostgres() {
  const { url } = startPostgres();
  const lock = new WorkerLock(url, [0], 1, () => {});
  const database = await openDatabase(await postgresAt(url, lock));
  // This hook is registered after the one in startPostgres and so runs before it: the connections
  // close while the server is still up.
  onTestFinished(() => database.destroy());
  const ledger = new Ledger(database);
  const accounts = new Accounts(database);
  const formerGuests = new FormerGuests(database, await Tokens.open(database, "test"));
  const balance = async (playerId: string) => (await ledger.wallet(playerId)).balance;
  return { database, ledger, accounts, formerGuests, balance };
}

test.skipIf(!postgresControl)(
  "a refund during another request neither loses nor doubles coins",
  async () => {
    const { database, ledger, accounts, formerGuests, balance } = await openWalletsOnPostgres();
    // Each act runs at the same time as the refund of a fee of 10 coins. The number is what the
    // player's own wallet must hold afterwards, whichever of the two comes first.
    const cases = [
      {
        name: "enters another match",
        // 100 − 10 + 10 − 10 = 90: the first fee returns and the second is paid. An update that
        // overwrites the other would give 80 or 100.
        act: (playerId: string) =>
          new Pot(database, `other ${playerId}`).pay({ playerId, purpose: "entry fee", coins: 10 }),
        coins: 90,
      },
      {
        name: "claims daily coins",
        // After the refund, the wallet has its 100 coins again, and the daily claim adds 20.
        act: (playerId: string) => ledger.claimDaily(playerId, "2027-01-31"),
        coins: 120,
      },
      {
        name: "signs in",
        // Signing in moves everything to the account, so the guest's wallet must end empty.
        act: async (playerId: string) => {
          const accountId = await accounts.create(playerId);
          await formerGuests.merge(playerId, accountId);
          return accountId;
        },
        coins: 0,
      },
    ];
    for (const { name, act, coins } of cases) {
      // A race shows only with some timings, so each case is repeated 300 times, with a new player
      // and a new pot each time.
      for (let i = 0; i < 300; i++) {
        const playerId = randomUUID();
        const pot = new Pot(database, playerId);
        await pot.pay({ playerId, purpose: "entry fee", coins: 10 });
        const [, result] = await Promise.all([pot.dissolve("not_started"), act(playerId)]);
        expect(result, name).toBeTruthy();
        // Only the sign-in returns a string, the id of the account. The refund may have reached
        // the guest's wallet after the merge. Then collect has to bring it over; without it, 10
        // coins would stay behind and the account would have only 90.
        if (typeof result === "string") {
          await formerGuests.collect(result);
          expect(await balance(result)).toBe(100);
        }
        expect(await balance(playerId), name).toBe(coins);
      }
    }
  },
);

test.skipIf(!postgresControl)(
  "a player who signs in on two devices during a match loses no coins, and blocks no refund",
  async () => {
    const { database, accounts, formerGuests, balance } = await openWalletsOnPostgres();
    for (let i = 0; i < 100; i++) {
      const accountId = await accounts.create(`${i}`);
      await formerGuests.collect(accountId);
      const guests = [randomUUID(), randomUUID()];
      const pot = new Pot(database, accountId);
      // Takes the purpose first and the player last, so that the result can be passed to map.
      const pay = (purpose: "entry fee" | "takeover", coins: number) => (playerId: string) =>
        pot.pay({ playerId, purpose, coins });
      await Promise.all([accountId, ...guests].map(pay("entry fee", 10)));
      // Merges, new payments and the return of the entry fees all touch the same wallets at once.
      // Only entry fees are given back here, so takeover payments remain in the pot.
      await Promise.all([
        ...guests.map((guestId) => formerGuests.merge(guestId, accountId)),
        ...guests.map(pay("takeover", 50)),
        pot.giveBack(({ purpose }) => purpose === "entry fee"),
      ]);
      // Returns what is left in the pot while coins are being collected. A refund can land just
      // after that collection, hence the second one on the next line.
      await Promise.all([pot.dissolve("not_started"), formerGuests.collect(accountId)]);
      await formerGuests.collect(accountId);
      // All payments have been returned, so the account holds one starting sum again. The starting
      // coins of the two guests must not be added to it.
      expect(await balance(accountId)).toBe(100);
    }
  },
);
