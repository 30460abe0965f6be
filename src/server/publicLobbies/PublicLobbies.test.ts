/*
 * Runs two servers on one shared database, as two processes with a worker each, and watches the
 * lobbies through the feed that home screens read. The first test follows the lobbies of all tiers
 * through opening, starting, the loss of one process and its return. The second checks that a
 * player's seat and payment survive a restart while the other process has opened a lobby for the
 * same tier.
 */
import { expect, test } from "vitest";
import { WebSocket } from "ws";
import {
  type PublicLobbiesMessage,
  PublicLobbiesMessageSchema,
} from "../../protocol/connection/lobby";
import { publicLobbyTiers } from "../../protocol/lobby/tiers";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { quickTimes } from "../testing/quickTimes";
import { TestClient } from "../testing/TestClient";

/** Reads the feed of home screens until a message fits. */
async function receiveFeed(
  origin: string,
  fits: (games: PublicLobbiesMessage["games"]) => boolean = () => true,
) {
  // Replacing `http` also turns `https` into `wss`.
  const feed = new WebSocket(`${origin.replace("http", "ws")}/__slot/blue/w1/lobbies`);
  return new Promise<PublicLobbiesMessage["games"]>((resolve) => {
    feed.on("message", (data) => {
      const { games } = PublicLobbiesMessageSchema.parse(JSON.parse(String(data)));
      // Messages that do not fit are skipped while the feed stays open. If none ever fits, the
      // promise does not settle and the test runs into its time limit.
      if (!fits(games)) return;
      feed.close();
      resolve(games);
    });
  });
}

test("two processes keep one lobby of every tier open, which waits for players", async () => {
  const matchTimes = { ...quickTimes, lobby: 1500 };
  const [, { serverOptions }] = databases;
  // Called once, with the result given to every server, so that they all share the same database.
  const sharedDatabase = serverOptions();
  const first = await openTestServer({}, { matchTimes, workers: [0] }, sharedDatabase);
  const { origin, backend } = await openTestServer(
    {},
    { matchTimes, workers: [1] },
    sharedDatabase,
  );
  const isFull = (games: PublicLobbiesMessage["games"]) =>
    publicLobbyTiers.every((tier) => games[tier]?.length === 1);
  const games = await receiveFeed(origin, isFull);
  const lobbies = publicLobbyTiers.flatMap((tier) => games[tier] ?? []);
  // There are six tiers, and each new lobby is chosen with the maps of the open ones in view, so
  // all six maps should differ.
  expect(new Set(lobbies.map(({ gameConfig }) => gameConfig?.gameMap)).size).toBe(6);

  // When the start time has passed without players, the lobby gets a later one.
  const [{ gameID, startsAt = 0 }] = games.public_10 ?? [];
  const later = await receiveFeed(
    origin,
    (games) => (games.public_10?.[0].startsAt ?? 0) > startsAt,
  );
  expect(later.public_10?.[0]).toMatchObject({ gameID, numClients: 0 });

  const servers = [first.origin, origin];
  // Either process may have opened this tier, and the player has to join at the one that carries
  // the match.
  const serverOfGame = servers[first.backend.matches.carries(gameID) ? 0 : 1];
  const player = new TestClient(serverOfGame, "Red Fox");
  await player.signIn();
  await player.join(gameID);
  await receiveFeed(origin, (games) => games.public_10?.[0]?.numClients === 1);
  const { gameStartInfo } = await player.receive("start");
  expect(gameStartInfo.config.entryFee).toBe(10);
  const next = await receiveFeed(origin, (games) => games.public_10?.[0]?.gameID !== gameID);
  expect(next.public_10).toHaveLength(1);

  // The lobbies look as if the first process had died some seconds ago.
  const orphans = [...first.backend.matches].map((match) => match.gameID);
  await first.close();
  const { database, matches } = backend;
  // A lobby last seen at 0 is left out at the next read, so the test does not have to wait until
  // the five seconds have passed.
  const expire = database.updateTable("matches").set({ openLobbySeenAt: 0 });
  await expire.where("gameId", "in", orphans).execute();
  // A lobby in the feed is not enough here: the second process must carry one of every tier
  // itself.
  await receiveFeed(origin, (games) =>
    publicLobbyTiers.every((tier) => games[tier]?.some(({ gameID }) => matches.find(gameID))),
  );

  // The first process returns, and finds that the second has opened lobbies for its tiers.
  const restarted = await openTestServer({}, { matchTimes, workers: [0] }, sharedDatabase);
  // `isFull` asks for exactly one lobby per tier, so this passes only after the duplicates are
  // closed.
  await receiveFeed(restarted.origin, isFull);
});

test("a waiting player keeps the seat after a restart, also if another process has opened a lobby", async () => {
  // With a minute before the start, the lobby is still open when the player comes back.
  const matchTimes = { ...quickTimes, lobby: 60_000, absence: 30_000 };
  const [, { serverOptions }] = databases;
  const sharedDatabase = serverOptions();
  const first = await openTestServer({}, { matchTimes, workers: [0] }, sharedDatabase);
  const second = await openTestServer({}, { matchTimes, workers: [1] }, sharedDatabase);
  const joinLobby = async ({ origin, backend }: typeof first, name: string) => {
    const lobby = [...backend.matches].find((match) => match.publicGameType === "public_1");
    const { gameID = "" } = lobby ?? {};
    const player = new TestClient(origin, name);
    await player.signIn();
    await player.join(gameID);
    // Waits on the second server's feed in both cases, so the seat has reached the shared database
    // before the test goes on.
    await receiveFeed(second.origin, ({ public_1 }) =>
      Boolean(public_1?.some((lobby) => lobby.gameID === gameID && lobby.numClients === 1)),
    );
    return { player, gameID };
  };
  const { player, gameID } = await joinLobby(first, "Red Fox");
  const { lobby } = await player.receive("lobby_snapshot");
  await first.close();
  await second.backend.database.updateTable("matches").set({ openLobbySeenAt: 0 }).execute();
  // The lobby of the first process had one player, so an empty one in front must be the
  // replacement.
  await receiveFeed(second.origin, ({ public_1 }) => public_1?.[0]?.numClients === 0);
  // Now the replacement has a player too, so the first lobby returns next to one that is in use.
  await joinLobby(second, "Blue Fox");

  // The same port is needed because the player's client still points to the first server's
  // address.
  await openTestServer({}, { matchTimes, workers: [0], port: first.port }, sharedDatabase);
  // Drops the earlier messages, so that the snapshot read below comes from the second join.
  player.messages.length = 0;
  await player.join(gameID);
  expect((await player.receive("lobby_snapshot")).lobby).toMatchObject({
    clients: lobby.clients,
    startsAt: lobby.startsAt,
  });
  // A second fee for the same seat would show here as a lower balance.
  expect(await player.balance()).toBe(99);
});
