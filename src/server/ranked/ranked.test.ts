/*
 * Tests ranked matchmaking, first the pairing alone with fixed times, then whole searches through
 * sockets and requests to a test server. The tests in which players accept offers run on each of
 * the listed databases, since the outcome depends on conditional updates and transactions. They
 * follow the messages that players receive, and look into the backend where messages can't show
 * the result.
 */
import { describe, expect, test, vi } from "vitest";
import { MatchmakingServerMessageSchema } from "../../protocol/services/matchmaking";
import type { ServerOptions } from "../startServer";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { Rival } from "../testing/Rival";
import { pairSearches } from "./pairSearches";

test("players who have waited longest choose first, and accept larger differences in rating", () => {
  // The player's id is the rating, so two searches with the same rating belong to the same player.
  const search = (rating: number, secondsAgo: number) => ({
    playerId: `${rating}`,
    rating,
    createdAt: -1000 * secondsAgo,
  });
  const [late, near, far, master] = [
    search(1000, 1),
    search(1050, 2),
    search(1400, 40),
    search(2400, 3),
  ];
  // After 40 seconds, far accepts a difference of 100 + 15 * 40 = 700, and near is closest with
  // 350. Master accepts only 145 after 3 seconds, so it stays alone with late.
  expect(pairSearches([late, near, far, master], 0)).toEqual([[far, near]]);
  // Master has waited 83 seconds and accepts 1345, but the difference is 1400.
  expect(pairSearches([late, master], 80_000)).toEqual([]);
  // After 103 seconds, the limit is 1645. Master comes first in the pair because it has waited
  // longer.
  expect(pairSearches([late, master], 100_000)).toEqual([[master, late]]);
  const twin = search(1000, 5);
  expect(pairSearches([late, twin], 0)).toEqual([]);
  // Twin skips its own other search, although the ratings are equal, and takes near at a distance
  // of 50.
  expect(pairSearches([late, twin, near], 0)).toEqual([[twin, near]]);
});

async function openQueue(serverOptions: ServerOptions = {}) {
  const server = await openTestServer({}, {}, serverOptions);
  const names = ["Red Fox", "Grey Owl", "Blue Jay"];
  return { server, rivals: await Promise.all(names.map((name) => Rival.join(server, name))) };
}

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("two players who accept get one match, and can return to it", async () => {
    const { server, rivals } = await openQueue(serverOptions());
    const [fox, owl] = rivals;
    const sockets = [await fox.search(), await owl.search()];
    for (const socket of sockets) {
      const { assignmentId } = await socket.receive("match-offer");
      socket.send({ type: "accept-assignment", assignmentId });
    }
    const assignments = await Promise.all(
      sockets.map((socket) => socket.receive("match-assignment")),
    );
    const [{ gameId, assignmentId }] = assignments;
    expect(assignments[1].gameId).toBe(gameId);
    expect(server.backend.matches.find(gameId)).toBeDefined();
    const path = `/matchmaking/assignments/${assignmentId}`;
    // The assignment is that of fox, so owl must not find it.
    expect((await fox.ask(`${path}/status`)).body).toMatchObject({ status: "created", gameId });
    expect((await owl.ask(`${path}/status`)).status).toBe(404);
    // Once the match exists, the search can't be cancelled any more.
    expect((await fox.post(`${path}/cancel`, { reason: "client_cancelled" })).status).toBe(409);
    // The match has not started, so the new search is the old row, and the assignment comes
    // without another offer.
    expect(await (await fox.search()).receive("match-assignment")).toMatchObject({ gameId });
  });

  test("a player whose partner leaves goes on searching", async () => {
    const { server, rivals } = await openQueue(serverOptions());
    const [fox, owl, jay] = rivals;
    const foxSocket = await fox.search();
    const owlSocket = await owl.search();
    const offer = await foxSocket.receive("match-offer");
    foxSocket.send({ type: "accept-assignment", assignmentId: offer.assignmentId });
    await owlSocket.receive("match-offer");
    // Leaving during an offer counts as missing it, so the search becomes expired, not cancelled.
    owlSocket.close();
    await foxSocket.receive("queue-joined");

    // Otherwise, one player who accepts no offer could keep all others from a match.
    await (await owl.search()).receive("queue-joined");
    // The new search of owl begins in the future, 60 seconds after the missed offer ended, and is
    // not yet among the waiting ones.
    const waiting = await server.backend.searches.waiting();
    expect(waiting.map(({ playerId }) => playerId)).toEqual([fox.id]);
    const jaySocket = await jay.search();
    // The earlier acceptance of fox ended with that offer, so fox has to accept again.
    for (const socket of [foxSocket, jaySocket]) {
      const { assignmentId } = await socket.receive("match-offer");
      socket.send({ type: "accept-assignment", assignmentId });
    }
    const { gameId } = await foxSocket.receive("match-assignment");
    expect((await jaySocket.receive("match-assignment")).gameId).toBe(gameId);
  });
});

test("a search is refused with the reason", async () => {
  const { server, rivals } = await openQueue();
  const [fox] = rivals;
  const first = await fox.search();
  await first.receive("queue-joined");
  const second = await fox.search();
  // The second search has deleted the row of the first, which the next check notices.
  expect((await first.receive("error")).code).toBe("replaced");
  const { assignmentId } = await second.receive("queue-joined");
  const kept = await server.backend.database.selectFrom("searches").select("id").execute();
  expect(kept).toEqual([{ id: assignmentId }]);
  const cancel = `/matchmaking/assignments/${assignmentId}/cancel`;
  expect((await fox.post(cancel, { reason: "client_cancelled" })).status).toBe(200);

  // In turn, these have a bad token, no protocol version, and a type other than join.
  const greetings = [
    [{ type: "join", jwt: "nobody", protocolVersion: 2 }, "unauthorized"],
    [{ type: "join", jwt: fox.token }, "upgrade_required"],
    [{ type: "ping" }, "malformed"],
  ] as const;
  for (const [greeting, code] of greetings) {
    const socket = await fox.open("/matchmaking/join", greeting);
    // The error must be the only message, so a refused socket never joins the queue.
    await vi.waitFor(() => expect(socket.messages).toEqual([{ type: "error", code }]));
    expect(MatchmakingServerMessageSchema.safeParse(socket.messages[0]).success).toBe(true);
  }
});
