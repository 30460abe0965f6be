/*
 * Runs a test server with real client connections to check what an account changes for a player.
 * The first test follows two players from the lobby into a team match, where only one of them owns
 * a pattern, and looks at cosmetics, name reports and the voice token. The second lets a guest
 * become an account holder between two connections, and checks that the seat and the rights of the
 * host move along. Both reach into the backend for what has no request here, such as creating
 * accounts and minting tokens.
 */
import { jwtVerify } from "jose";
import { expect, test, vi } from "vitest";
import { generateID } from "../../src/protocol/generateID";
import { GameMapType } from "../../src/protocol/maps";
import { GameMode, GameType } from "../../src/protocol/vocabulary";
import { openTestServer } from "../../src/server/testing/openTestServer";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { TestClient } from "../../src/server/testing/TestClient";
import { testGameConfig } from "../../src/simulation/testing/testConfig";
import { localMaps } from "../../tools/match/localMaps";

const config = testGameConfig({
  gameMap: GameMapType.TheBox,
  gameType: GameType.Public,
  gameMode: GameMode.Team,
  playerTeams: 2,
  autoSpawnUnplacedHumans: true,
  entryFee: 100,
});

test("players with accounts can use their own cosmetics, voice chat and name reports", async () => {
  await localMaps(config.gameMap);
  const { origin, backend } = await openTestServer(
    {},
    {
      siteFolders: ["public"],
      matchTimes: { ...quickTimes, turn: 10, lobby: 3000 },
      voice: { url: "wss://voice.test", key: "key", secret: "secret".repeat(8) },
    },
  );
  const { accounts, tokens, matches, database, wardrobe } = backend;
  const gameID = generateID();
  await matches.create(gameID, { publicGameType: "public_100", config });

  const [patternName] = Object.keys(wardrobe.catalog.patterns);
  const players = [];
  for (const name of ["Red Fox", "Blue Fox"]) {
    const accountId = await accounts.create(`+98912000000${players.length}`);
    const token = await tokens.mint(accountId, "verified", origin);
    const player = new TestClient(origin, name);
    await player.signIn(token);
    // Only the first player gets the flare for patterns. Both then ask for the same pattern, so
    // the difference in the start message comes from this row alone.
    if (players.length === 0) {
      await database.insertInto("flares").values({ accountId, flare: "pattern:*" }).execute();
    }
    // The second colour has eight digits instead of six. It is expected to be dropped, while the
    // first one keeps its capital letters.
    const color = players.length === 0 ? "#00aaFF" : "#00aaff00";
    await player.join(gameID, { patternName, flag: "us", color });
    const { myClientID } = await player.receive("lobby_identity");
    // Returns the status and the text instead of throwing, because the test also expects refusals.
    const post = async (path: string, body: object) => {
      const headers = { authorization: `Bearer ${token}` };
      const reply = await fetch(origin + path, {
        method: "POST",
        headers,
        body: JSON.stringify(body),
      });
      return { status: reply.status, text: await reply.text() };
    };
    players.push({ player, post, myClientID });
  }
  const [fox, otherPlayer] = players;
  const askVoice = () => fox.post("/voice/token", { gameId: gameID });
  expect(await askVoice()).toEqual({ status: 403, text: "game_not_started" });

  const { gameStartInfo } = await fox.player.receive("start");
  // Takes the players in the order in which they joined, which is why the loop above joins them
  // one after the other.
  const [cosmetics, otherCosmetics] = gameStartInfo.players.map((player) => player.cosmetics);
  expect(cosmetics?.pattern?.name).toBe(patternName);
  expect(cosmetics?.flag).toBeUndefined();
  expect(otherCosmetics?.pattern).toBeUndefined();
  expect([cosmetics?.color?.color, otherCosmetics?.color]).toEqual(["#00aaFF", undefined]);

  const report = (targetClientId: string) =>
    fox.post("/w0/moderation/name-report", {
      gameId: gameID,
      targetClientId,
      reportedDisplayName: "Player 2",
      reason: "rude",
    });
  // Two reports name the same player and one names the reporter. They run at the same time, so the
  // answers are sorted before comparing: one is accepted, the others fail with 404 and 409.
  const answers = [otherPlayer.myClientID, otherPlayer.myClientID, fox.myClientID].map(report);
  const statuses = (await Promise.all(answers)).map(({ status }) => status);
  expect(statuses.sort()).toEqual([200, 404, 409]);
  const reports = await database.selectFrom("nameReports").select(["name", "reason"]).execute();
  // The name stored is the one the player joined with, not the reportedDisplayName from the
  // request.
  expect(reports).toEqual([{ name: "Blue Fox", reason: "rude" }]);

  // The same request was refused in the lobby, so it is repeated until the server grants it, for
  // at most 20 seconds.
  const grant = await vi.waitFor(
    async () => {
      const reply = await askVoice();
      expect(reply.status).toBe(200);
      return JSON.parse(reply.text);
    },
    { timeout: 20_000, interval: 200 },
  );
  expect(grant.url).toBe("wss://voice.test");
  const { payload } = await jwtVerify(grant.token, Buffer.from("secret".repeat(8)));
  // The times in a token are in seconds, so it is valid for one hour: with expiresAt = 10000, nbf
  // must be 6400.
  expect(payload).toEqual({
    iss: "key",
    sub: fox.myClientID,
    nbf: grant.expiresAt - 3600,
    exp: grant.expiresAt,
    video: {
      roomJoin: true,
      room: expect.stringMatching(new RegExp(`^${gameID}:\\w+`)),
      canPublishData: false,
    },
  });
});

test("a guest who signs in keeps the seat, and stays the host of private lobbies", async () => {
  const { origin, backend } = await openTestServer();
  const { accounts, formerGuests, tokens } = backend;
  const guest = new TestClient(origin, "Red Fox");
  await guest.signIn();
  // The guest makes both lobbies but takes a seat in only one, so that being host is tested with
  // and without a seat.
  const [created, joined] = [generateID(), generateID()];
  for (const gameID of [created, joined]) await guest.post("create_game", gameID);
  await guest.join(joined);
  const { myClientID } = await guest.receive("lobby_identity");

  const accountId = await accounts.create("+989120000001");
  // From here on the account stands for the guest. The new client signs in with the account's
  // token and knows nothing of the guest's id.
  await formerGuests.merge(guest.persistentId, accountId);
  const reloaded = new TestClient(origin, "Red Fox");
  await reloaded.signIn(await tokens.mint(accountId, "verified", origin));
  for (const gameID of [created, joined]) {
    expect(await reloaded.post("create_game", gameID)).toBe(200);
    // Removes the messages of the previous lobby. Otherwise its lobby_info, which already has 7
    // bots, would satisfy the wait below.
    reloaded.messages.length = 0;
    await reloaded.join(gameID);
    // The changed setting only shows up in lobby_info if the server still accepts this player as
    // host.
    reloaded.order({ type: "update_game_config", config: { bots: 7 } });
    await reloaded.receive("lobby_info", ({ lobby }) => lobby.gameConfig?.bots === 7);
    expect(await reloaded.post("start_game", gameID)).toBe(200);
  }
  // The loop ends with the lobby that the guest had joined, and older messages were cleared, so
  // this identity belongs to the old seat. It must carry the same client id as before.
  expect(await reloaded.receive("lobby_identity")).toMatchObject({ myClientID });
});
