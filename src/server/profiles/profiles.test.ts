/*
 * Tests careers, achievements, featured looks and single-player victories against running test
 * servers. Most results are read as a client would see them, through profile and account requests,
 * while some of the input goes directly into the database or the match handlers. The replay itself
 * is replaced by a mock, so these tests cover when a replay is asked for and what follows from its
 * answer, not the simulation.
 */
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../../protocol/generateID";
import { GameMapType } from "../../protocol/maps";
import { buildGameRecord } from "../../protocol/match/gameRecord";
import { MyAchievementsSchema, PublicPlayerProfileSchema } from "../../protocol/services/profile";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../protocol/vocabulary";
import type { DecidedMatch } from "../matches/DecidedMatch";
import { Replays } from "../replay/Replays";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { TestClient } from "../testing/TestClient";
import { openPhoneServer, TestPlayer } from "../testing/TestPlayer";

/**
 * These are the usual rules under which a single-player victory counts. Tests change single fields
 * to break them. `playerTeams` is ignored by that comparison.
 */
const config = {
  gameMap: GameMapType.World,
  difficulty: Difficulty.Hard,
  gameMapSize: GameMapSize.Normal,
  gameType: GameType.Singleplayer,
  gameMode: GameMode.FFA,
  playerTeams: 2,
  bots: 400,
  nations: "default" as const,
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
  autoSpawnUnplacedHumans: true,
  donateGold: false,
  donateTroops: false,
  disabledUnits: [],
};

test("a public match counts for its players, also for guests who sign in later", async () => {
  const server = await openPhoneServer();
  const gameID = generateID();
  const rules = { ...config, gameType: GameType.Public, maxPlayers: 2 };
  await server.backend.matches.create(gameID, { publicGameType: "public_10", config: rules });
  const players = ["Red Fox", "Blue Fox"].map((name) => new TestClient(server.origin, name));
  for (const player of players) {
    await player.signIn();
    await player.join(gameID);
  }
  // The first player is named as the winner, so the second must end up with a loss.
  const { myClientID } = await players[0].receive("start");
  const winner = ["player", myClientID];
  const report = { type: "winner", winner, allPlayersStats: {}, reportId: "r", outcomeDigest: "d" };
  // Both players send the same report before the test waits for the confirmation.
  for (const player of players) player.send(report);
  await players[0].receive("winner_ack", ({ state }) => state === "confirmed");

  // Takes over the id under which the client has played as a guest, and then signs in with a phone
  // number. The match was decided before that account existed, so it shows up only if the guest's
  // results are carried over.
  const careerOf = async ({ persistentId }: TestClient, phone: string) => {
    const player = new TestPlayer(server, phone);
    player.persistentId = persistentId;
    await player.playAsGuest();
    await player.signIn();
    const { publicId } = (await player.ask("/users/@me")).body.player;
    return (await player.ask(`/player/${publicId}`)).body.leaderboard.publicLobby;
  };
  // Careers are computed from these rows, so the test waits until there is one for each player.
  await vi.waitFor(async () => {
    const results = await server.backend.database.selectFrom("matchResults").selectAll().execute();
    expect(results).toHaveLength(2);
  });
  expect(await careerOf(players[0], "+989120000000")).toMatchObject({ games: 1, wins: 1 });
  expect(await careerOf(players[1], "+989120000001")).toMatchObject({ games: 1, losses: 1 });
});

describe.each(databases)("on $database", ({ serverOptions }) => {
  async function openProfile() {
    const server = await openPhoneServer({}, {}, serverOptions());
    const player = await new TestPlayer(server, "+989120000000").playAsGuest();
    // Read before signing in, so that tests can still record matches under the guest's id.
    const guestId = player.persistentId;
    await player.signIn();
    const account = await server.backend.accounts.findBy("phone", "+989120000000");
    if (!account) throw new Error("The account is missing.");
    const profile = async () =>
      PublicPlayerProfileSchema.parse((await player.ask(`/player/${account.publicId}`)).body);
    return { server, player, account, guestId, profile };
  }

  test("a career counts each match once, including those as a guest", async () => {
    const { server, player, account, guestId, profile } = await openProfile();
    const play = async (playerId: string, hasWon: boolean, more: Partial<DecidedMatch> = {}) => {
      const players = [
        { playerId, hasWon },
        { playerId: "somebody", hasWon: !hasWon },
      ];
      const match = { gameID: generateID(), publicGameType: "public_10", config, players, ...more };
      // Each match is handed to the handlers twice, and the second time must change nothing.
      for (let i = 0; i < 2; i++) {
        for (const handler of server.backend.matches.onDecided)
          await handler(match as DecidedMatch);
      }
    };
    for (let i = 0; i < 8; i++) await play(account.id, true);
    await play(guestId, true);
    await play(await server.backend.formerGuests.standInOf(account.id), true);
    await play(account.id, false, { publicGameType: "public_1" });
    // Without a tier the match is private and must not count, even though it was won.
    await play(account.id, true, { publicGameType: undefined });

    // Wins are 8 + 1 + 1 = 10, and the loss makes 11 games: 11 × 20 + 10 × 100 = 1220 points.
    // Level 4 spans 900 to 1600, so 380 are missing.
    expect(await profile()).toMatchObject({
      displayName: account.publicId,
      level: 4,
      xp: 1220,
      xpToNextLevel: 380,
      leaderboard: { publicLobby: { games: 11, wins: 10, losses: 1 } },
      tierBadges: expect.arrayContaining([{ tierId: "public_10", wins: 10, highestMilestone: 10 }]),
    });
    const mine = MyAchievementsSchema.parse((await player.ask("/users/@me/achievements")).body);
    const wins = mine.achievements.filter(({ id }) => id.startsWith("tier_public_10_"));
    // The milestones 100 and 500 are absent, since only the next one after those reached is
    // listed.
    expect(wins.map(({ nextThreshold, unlocked }) => [nextThreshold, unlocked])).toEqual([
      [10, true],
      [50, false],
    ]);
    // Only the milestone of 10 wins is unlocked: level 4 is just short of the first level goal,
    // which is 5.
    expect(mine.summary.unlocked).toBe(1);
    expect((await player.ask("/player/nobody00")).status).toBe(404);
  });

  test("a profile shows what its player has chosen and still owns", async () => {
    const { server, player, account, profile } = await openProfile();
    const choose = (prefs: object) => player.ask("/users/@me/profile-prefs", "PUT", prefs);
    await choose({ featuredFlagFlare: "flag:new_york" });
    await choose({ featuredPatternFlare: "pattern:waves" });
    // Both choices are stored, but the account owns neither, so nothing is shown.
    expect((await profile()).featuredCosmetics).toEqual({});
    // Granting the flare is enough to make the flag appear, without choosing it again. This also
    // shows that the later choice of a pattern has kept the flag.
    const flare = { accountId: account.id, flare: "flag:new_york" };
    await server.backend.database.insertInto("flares").values(flare).execute();
    expect(await profile()).toMatchObject({
      featuredCosmetics: { flag: { code: "New_York" } },
      cosmeticCounts: { patterns: 0, flags: 1 },
    });
  });

  test("a single-player victory counts if a replay confirms it, with the usual rules", async () => {
    const { server, player, account, guestId, profile } = await openProfile();
    const replay = vi.spyOn(Replays.prototype, "isWonAlone");
    const send = async (
      changes: object,
      { isTrue = true, gameID = generateID(), persistentID = account.id } = {},
    ) => {
      // The same client id is used for the player and the winner, as a claim requires the two to
      // match.
      const clientID = "alice123";
      replay.mockResolvedValue(isTrue);
      const record = buildGameRecord({
        gameID,
        config: { ...config, ...changes },
        players: [{ persistentID, username: "Alice", clientID }],
        start: 0,
        end: 1000,
        winner: ["player", clientID],
        turns: [{ turnNumber: 0, intents: [] }],
      });
      // Posting the record twice checks that a repeated upload neither counts again nor causes
      // another replay.
      for (let i = 0; i < 2; i++) await player.post("/w0/api/archive_singleplayer_game", record);
      // A claim stops waiting when its row gets a `provenAt` or is deleted, so an empty result
      // means that every check has finished.
      await vi.waitFor(async () => {
        const waiting = await server.backend.database
          .selectFrom("soloWins")
          .selectAll()
          .where("provenAt", "is", null)
          .execute();
        expect(waiting).toEqual([]);
      });
    };
    // The first post of the next record fails at its claim, so the victory can only count through
    // the second post.
    vi.spyOn(server.backend.soloWins, "claim").mockRejectedValueOnce(new Error("no database"));
    await send({});
    // This claim is replayed as well, but its row is deleted because the replay does not confirm
    // the victory.
    await send({}, { isTrue: false });
    expect(replay).toHaveBeenCalledTimes(2);
    await send({ infiniteGold: true });
    // The usual rules do not have this field at all, and the strict comparison rejects additional
    // fields too. Neither of these two records reaches a replay.
    await send({ spawnImmunityDuration: 9999 });
    // Both ids have the same hash, so that a guest's record would be a victory under the other, too.
    await send({}, { gameID: "AaAaAaAa", persistentID: guestId });
    // The seed is stored before the player is looked up, so the guest's record has taken it
    // without becoming a claim, and this one is turned down.
    await send({}, { gameID: "BBAaAaAa" });
    expect(replay).toHaveBeenCalledTimes(2);
    await send({});
    expect((await profile()).soloMedals).toEqual([
      { map: "World", difficulty: "Hard", winCount: 2 },
    ]);
    // Two confirmed victories on Hard give 2 × 80 = 160 points, which is level 2. They do not
    // count as matches, so nothing is added for those.
    expect((await player.ask("/users/@me")).body.player).toMatchObject({
      achievements: [
        { type: "singleplayer-map", data: [{ mapName: "World", difficulty: "Hard" }] },
      ],
      progress: { level: 2, xp: 160 },
    });
    replay.mockRestore();
  });
});

test("a single-player victory is checked again after a failure", async () => {
  const { database, soloWins } = (await openTestServer()).backend;
  const replay = vi.spyOn(Replays.prototype, "isWonAlone");
  onTestFinished(() => replay.mockRestore());
  // The mock fails before it has asked for the record, so `isWon` passes the error on instead of
  // taking it as a failed proof, and `check` plans another try.
  replay.mockRejectedValueOnce(new Error("no database")).mockResolvedValue(true);
  const claim = { gameId: generateID(), playerId: "fox", gameMap: GameMapType.World };
  const row = { ...claim, difficulty: Difficulty.Hard, provenAt: null };
  await database.insertInto("soloWins").values(row).execute();
  // Must come before `check`, which sets the timer for the retry. Only `setTimeout` is faked, and
  // advancing it by the full minute starts the second try at once.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  await soloWins.check(claim);
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();
  const proven = database.selectFrom("soloWins").selectAll().where("provenAt", "is not", null);
  await vi.waitFor(async () => expect(await proven.execute()).toHaveLength(1));
});
