/*
 * Plays duels between two test players, from the challenge to the payout, against a running test
 * server. The helpers build on each other: a server with both players online, then a duel with one
 * player ready, then an opened match, then a confirmed victory. Requests drive the duel, while the
 * sockets show what each player is told. Some tests change the database directly to stand for time
 * passing or a page vanishing. Many results come from the background task of `DuelWatch`, so they
 * are awaited or polled.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import {
  DuelChallengeSchema,
  DuelInboxSchema,
  DuelRematchStatusSchema,
} from "../../protocol/services/duels";
import { Replays } from "../replay/Replays";
import type { ServerOptions } from "../startServer";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { quickTimes } from "../testing/quickTimes";
import { Rival } from "../testing/Rival";
import { accept, end } from "./Duel";

// `win` replaces a method on the prototype of `Replays`, which would otherwise stay replaced for
// the tests that follow.
afterEach(() => void vi.restoreAllMocks());

async function openDuelServer(patience = quickTimes.patience, serverOptions: ServerOptions = {}) {
  const matchTimes = { ...quickTimes, turn: 10, patience };
  const server = await openTestServer({}, { matchTimes }, serverOptions);
  const fox = await Rival.join(server, "Red Fox");
  const owl = await Rival.join(server, "[owl] Grey Owl");
  // The order matters to the tests: the first socket belongs to fox, the second to owl.
  const sockets = [await fox.openDuels(), await owl.openDuels()];
  return { server, fox, owl, sockets };
}

type DuelServer = Awaited<ReturnType<typeof openDuelServer>>;

/** Resolves when the first player is ready, and the second is still asked. */
async function prepareDuel({ fox, owl, sockets }: DuelServer) {
  const { id } = (await fox.post("/duels/challenges", { targetPublicId: owl.publicId })).body;
  const path = `/duels/challenges/${id}`;
  await owl.post(`${path}/accept`);
  // Accepting does not prompt by itself, `DuelWatch` does so in its next check. A player who
  // reports ready while the duel is merely accepted gets a 409.
  for (const socket of sockets) await socket.receive("duel-ready-prompt");
  await fox.post(`${path}/ready`, { ready: true });
  return { id, path };
}

async function beginDuel(server: DuelServer) {
  const { path } = await prepareDuel(server);
  // The second player's answer opens the match within the same request, so the response already
  // holds the game id.
  const { gameId } = (await server.owl.post(`${path}/ready`, { ready: true })).body;
  return { path, gameId };
}

/** Reports a victory, and lets the replay confirm it. */
async function win({ client }: Rival) {
  // The start message arrives only in a match that the player has joined, so join before calling
  // this.
  const { gameStartInfo, myClientID } = await client.receive("start");
  const outcome = { winner: ["player", myClientID], allPlayersStats: {} };
  // The replay yields the very outcome that is reported below, so the server can confirm it
  // without a real game.
  vi.spyOn(Replays.prototype, "play").mockResolvedValue({
    outcome,
    unplaced: [],
    tookOver: [],
  } as never);
  const report = { reportId: "r", outcomeDigest: "d" };
  client.send({ type: "winner", ...outcome, ...report });
  await client.receive("winner_ack", ({ state }) => state === "confirmed");
  return gameStartInfo;
}

const balances = (...rivals: Rival[]) => Promise.all(rivals.map(({ client }) => client.balance()));
const elo = async (rival: Rival) =>
  (await rival.ask("/users/@me")).body.player.leaderboard.oneVone.elo;

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a duel leads from the challenge to a paid match and a rematch", async () => {
    const server = await openDuelServer(undefined, serverOptions());
    const { fox, owl, sockets } = server;
    const [foxSocket, owlSocket] = sockets;
    const challenge = (target: string) => fox.post("/duels/challenges", { targetPublicId: target });
    const { body } = await challenge(owl.publicId);
    expect(DuelChallengeSchema.parse(body)).toMatchObject({ status: "pending", stakeCoins: 50 });
    expect(JSON.stringify(body)).not.toContain(owl.id);
    // While a duel is open, its row holds the sorted pair of player ids as `openKey`. A second
    // challenge would repeat that key, so the insert fails and `create` returns undefined.
    expect((await challenge(owl.publicId)).body.error.code).toBe("duplicate");
    await owlSocket.receive("duel-inbox-updated");
    const { incoming } = DuelInboxSchema.parse((await owl.ask("/duels/challenges/inbox")).body);
    expect(incoming).toMatchObject([
      { role: "challengee", challenger: { displayName: "Red Fox" } },
    ]);

    const path = `/duels/challenges/${body.id}`;
    expect((await fox.post(`${path}/accept`)).status).toBe(409);
    expect((await owl.post(`${path}/accept`)).body.status).toBe("accepted");
    expect(await foxSocket.receive("duel-ready-prompt")).toMatchObject({
      challengeId: body.id,
      opponentDisplayName: "[owl] Grey Owl",
    });
    await owlSocket.receive("duel-ready-prompt");

    // The player who is ready learns that the opponent is not, and both may ask again.
    await fox.post(`${path}/ready`, { ready: true });
    await owl.post(`${path}/ready`, { ready: false });
    await foxSocket.receive("duel-ready-dismiss");
    expect((await fox.post(`${path}/ready`, { ready: true })).status).toBe(409);
    expect((await owl.post(`${path}/sync`)).body.promptReady).toBe(true);
    await foxSocket.receive("duel-ready-prompt");

    // Both answers change the same row at about the same time. `Duels.change` retries the one
    // whose revision is outdated, so neither is lost, and the later one finds the other player
    // ready and opens the match.
    const ready = await Promise.all(
      [fox, owl].map((one) => one.post(`${path}/ready`, { ready: true })),
    );
    expect(ready.map(({ status }) => status)).toEqual([200, 200]);
    const { gameId } = await foxSocket.receive("match-assignment");
    // Each has paid the stake of 50 out of 100 coins.
    expect(await balances(fox, owl)).toEqual([50, 50]);
    expect((await owl.ask("/duels/challenges/active-commitment")).body).toMatchObject({
      blocksMatchmaking: true,
      gameId,
    });

    await fox.client.join(gameId);
    await owl.client.join(gameId);
    const { config, players } = await win(fox);
    expect(players).toHaveLength(2);
    expect(config).toMatchObject({ rankedType: "1v1", nations: "disabled", challengeId: body.id });
    expect(JSON.stringify(owl.client.messages)).not.toContain(fox.id);
    // The winner gets both stakes, 50 + 2 * 50 = 150, and the loser gets nothing back.
    expect(await balances(fox, owl)).toEqual([150, 50]);
    await vi.waitFor(async () => expect(await elo(owl)).toBe(984));
    expect(await elo(fox)).toBe(1016);
    const board = (await fox.ask("/leaderboard/ranked?page=1")).body["1v1"];
    expect(board).toMatchObject([
      { rank: 1, username: "Red Fox", elo: 1016, wins: 1, losses: 0 },
      { rank: 2, username: "[owl] Grey Owl", clanTag: "OWL", elo: 984, wins: 0, losses: 1 },
    ]);

    const rematch = async (rival: Rival) =>
      DuelRematchStatusSchema.parse((await rival.post("/duels/rematch", { matchId: gameId })).body);
    expect(await rematch(owl)).toEqual({ status: "waiting" });
    // The wish for a rematch hangs on the page of the player who made it, so closing that page
    // withdraws it.
    owlSocket.close();
    const status = async () => (await owl.ask(`/duels/rematch/${gameId}`)).body;
    await vi.waitFor(async () => expect(await status()).toEqual({ status: "idle" }));

    const newSocket = await owl.openDuels();
    // The withdrawn rematch is no longer open and has given up its `openKey`, so the same match
    // can have another one.
    expect(await rematch(owl)).toEqual({ status: "waiting" });
    expect(await foxSocket.receive("rematch-waiting")).toMatchObject({ matchId: gameId });
    expect(await rematch(fox)).toMatchObject({ status: "starting" });
    expect((await newSocket.receive("match-assignment")).gameId).not.toBe("");
    // The rematch takes a stake of 50 from each again, without a prompt: 150 - 50 = 100 and 50 -
    // 50 = 0.
    expect(await balances(fox, owl)).toEqual([100, 0]);
  });
});

test("a duel does not begin when the player who was ready has just left", async () => {
  const duelServer = await openDuelServer();
  const { server, fox, owl } = duelServer;
  const { path } = await prepareDuel(duelServer);
  // Stands for fox closing the page. One present player is left instead of two, so the answer is
  // refused before any stake is paid.
  await server.backend.database.deleteFrom("duelPages").where("playerId", "=", fox.id).execute();
  expect((await owl.post(`${path}/ready`, { ready: true })).status).toBe(409);
  expect(await balances(fox, owl)).toEqual([100, 100]);
});

test("a prompt ends when a player does not answer, and when the page's process crashes", async () => {
  const duelServer = await openDuelServer();
  const { server, owl, sockets } = duelServer;
  const { database, duels } = server.backend;
  const { id, path } = await prepareDuel(duelServer);
  // The default timeout of `waitFor` is one second, which is no longer than the pause between two
  // checks of `DuelWatch`.
  const waitForEnd = () =>
    vi.waitFor(async () => expect((await duels.find(id))?.status).toBe("accepted"), 5000);
  // Moves the prompt 130 s into the past instead of waiting for it to run out.
  await duels.change(id, () => ({ promptedAt: Date.now() - 130_000 }));
  await waitForEnd();
  await sockets[0].receive("duel-ready-dismiss");
  expect((await duels.find(id))?.restsUntil).toBeGreaterThan(Date.now());
  expect((await owl.post(`${path}/ready`, { ready: true })).status).toBe(409);

  // The rest after the unanswered prompt is not over yet, but a sync by one player brings the
  // prompt back.
  expect((await owl.post(`${path}/sync`)).body.promptReady).toBe(true);
  await database
    .updateTable("duelPages")
    .set({ seenAt: Date.now() - 80_000 })
    .execute();
  // 80 s of silence exceed the 75 s allowed, so the next check deletes the pages. It does so
  // before it looks at the prompts, so the table is empty once the duel is back to accepted.
  await waitForEnd();
  expect(await database.selectFrom("duelPages").selectAll().execute()).toEqual([]);
});

test("each page of a player counts, not the one that has sent the last heartbeat", async () => {
  const duelServer = await openDuelServer();
  const { server, fox, owl, sockets } = duelServer;
  const { duels } = server.backend;
  const { id, path } = await prepareDuel(duelServer);
  const result = await fox.openDuels();
  result.send({ type: "heartbeat", inGame: true });
  await vi.waitFor(async () => expect(await duels.isInMatch(fox.id)).toBe(true));
  // Fox's first page is still outside a match, which is enough to answer a prompt that is already
  // there.
  expect((await owl.post(`${path}/ready`, { ready: true })).body.status).toBe("starting");

  // Ends the first duel, because the same two players cannot have a second one while it is open.
  await duels.change(id, end(["starting"], "completed", "won"));
  const players = { challenger: fox.id, challengee: owl.id };
  const next = await duels.create(players);
  await duels.change(next?.id ?? "", accept);
  // A new prompt is stricter than an answer: one page in a match is enough to hold it back, since
  // the highest `isInMatch` of fox's pages is 1.
  expect(await duels.readyToPrompt()).toEqual([]);

  // The wish for a rematch lasts as long as the page with the result.
  const wish = await duels.create(players, "match1");
  result.close();
  await vi.waitFor(async () => expect((await duels.find(wish?.id ?? ""))?.status).toBe("aborted"));
  // With the result page gone, fox's highest `isInMatch` is 0 again, so the duel accepted above
  // can be prompted.
  await sockets[0].receive("duel-ready-prompt");
});

test("a duel that is abandoned before its start costs nothing", async () => {
  const server = await openDuelServer();
  const { fox, owl, sockets } = server;
  const { path, gameId } = await beginDuel(server);
  await fox.client.join(gameId);
  expect((await owl.post(`${path}/abandon`)).body.status).toBe("aborted");
  expect(await sockets[0].receive("duel-join-aborted")).toMatchObject({ gameId });
  expect((await fox.client.receiveClose()).reason).toBe("game_ended: duel_aborted");
  // The stakes were paid when the match opened, and calling it off pays them back, so the balances
  // are polled.
  await vi.waitFor(async () => expect(await balances(fox, owl)).toEqual([100, 100]));
  expect((await owl.post(`${path}/abandon`)).status).toBe(409);
});

test("of a player's many pages, the latest are notified", async () => {
  const { fox, owl } = await openDuelServer();
  const pages = [];
  // With the page from `openDuelServer`, owl has 12. The latest 10 are notified, which leaves out
  // that page and `pages[0]`.
  for (let i = 0; i < 11; i++) pages.push(await owl.openDuels());
  await fox.post("/duels/challenges", { targetPublicId: owl.publicId });
  // The newest page is notified last, so by now an older one would have had its turn.
  await pages[10].receive("duel-inbox-updated");
  expect(pages[0].messages).toEqual([]);
});

test("a player who does not join loses the duel", async () => {
  // The patience is long enough for fox to join, after which the match starts without owl.
  const server = await openDuelServer(2000);
  const { fox, owl } = server;
  const { path, gameId } = await beginDuel(server);
  await fox.client.join(gameId);
  const { players } = await win(fox);
  expect(players).toHaveLength(1);
  expect(await balances(fox, owl)).toEqual([150, 50]);
  // Owl loses rating points as in a played match, though they never joined.
  await vi.waitFor(async () => expect(await elo(owl)).toBe(984));
  expect((await owl.post(`${path}/sync`)).body.status).toBe("completed");
});

test("both players get their stake back when neither joins", async () => {
  const server = await openDuelServer(100);
  const { fox, owl } = server;
  const { path } = await beginDuel(server);
  await vi.waitFor(async () => expect(await balances(fox, owl)).toEqual([100, 100]), 5000);
  // The status of the duel may follow after the refund, since `DuelWatch` looks at the matches
  // only once a second.
  await vi.waitFor(
    async () => expect((await fox.post(`${path}/sync`)).body.status).toBe("aborted"),
    5000,
  );
});
