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

/** Hears the feed until a message fits. */
async function hearFeed(
  origin: string,
  fits: (games: PublicLobbiesMessage["games"]) => boolean = () => true,
) {
  const feed = new WebSocket(`${origin.replace("http", "ws")}/__slot/blue/w1/lobbies`);
  return new Promise<PublicLobbiesMessage["games"]>((resolve) => {
    feed.on("message", (data) => {
      const { games } = PublicLobbiesMessageSchema.parse(JSON.parse(String(data)));
      if (!fits(games)) return;
      feed.close();
      resolve(games);
    });
  });
}

test("two processes keep a lobby of every tier open, and it waits for its players", async () => {
  const matchTimes = { ...quickTimes, lobby: 1500 };
  const [, { surroundings }] = databases;
  const around = surroundings();
  const first = await openTestServer({}, { matchTimes, workers: [0] }, around);
  const { origin, backend } = await openTestServer({}, { matchTimes, workers: [1] }, around);
  const isFull = (games: PublicLobbiesMessage["games"]) =>
    publicLobbyTiers.every((tier) => games[tier]?.length === 1);
  const games = await hearFeed(origin, isFull);
  const lobbies = publicLobbyTiers.flatMap((tier) => games[tier] ?? []);
  expect(new Set(lobbies.map(({ gameConfig }) => gameConfig?.gameMap)).size).toBe(6);

  // Still there, with a later start, when the first start has passed.
  const [{ gameID, startsAt = 0 }] = games.public_10 ?? [];
  const later = await hearFeed(origin, (games) => (games.public_10?.[0].startsAt ?? 0) > startsAt);
  expect(later.public_10?.[0]).toMatchObject({ gameID, numClients: 0 });

  const servers = [first.origin, origin];
  const carrier = servers[first.backend.matches.carries(gameID) ? 0 : 1];
  const player = new TestClient(carrier, "Red Fox");
  await player.signIn();
  await player.join(gameID);
  await hearFeed(origin, (games) => games.public_10?.[0]?.numClients === 1);
  const { gameStartInfo } = await player.hear("start");
  expect(gameStartInfo.config.entryFee).toBe(10);
  const next = await hearFeed(origin, (games) => games.public_10?.[0]?.gameID !== gameID);
  expect(next.public_10).toHaveLength(1);

  // As if it had died some seconds ago.
  const orphans = [...first.backend.matches].map((match) => match.gameID);
  await first.close();
  const { database, matches } = backend;
  const seenLast = database.updateTable("matches").set({ openLobbySeenAt: 0 });
  await seenLast.where("gameId", "in", orphans).execute();
  await hearFeed(origin, (games) =>
    publicLobbyTiers.every((tier) => games[tier]?.some(({ gameID }) => matches.find(gameID))),
  );

  // It comes back, and finds its tiers taken over.
  const again = await openTestServer({}, { matchTimes, workers: [0] }, around);
  await hearFeed(again.origin, isFull);
});
