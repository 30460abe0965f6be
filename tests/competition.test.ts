/*
 * Plays duels, matchmaking and leaderboards from one player's side, while the test takes the parts
 * of the server and the opponent. `openHome` signs the player in with canned replies, and records
 * join and cancel events instead of letting the page act on them. A test then sets further
 * replies, pushes the page on with raised events or clicks, and checks the requests and the
 * recorded events. Replies can be replaced halfway through a test, because the newest matching
 * route answers first; the order of `reply` and `raise` is therefore part of the scenario.
 */
import type { Page, WebSocketRoute } from "playwright-core";
import { expect, it } from "vitest";
import { mintToken } from "../src/client/api/testing/FakeServices";
import { describeInBrowser } from "./browser";

const gameId = "AbCd1234";
const challengeId = "3f0c2c5e-0b6e-4d0e-9a43-0d6f5a1c7b11";
const opponent = { publicId: "p1", displayName: "Grey Wolf" };

/**
 * Both sides carry the same ids and the same player, so the page finds "Grey Wolf" as the opponent
 * whichever side it takes for the player's own. Callers choose the status, and add a `gameId`
 * where the duel has a match.
 */
function duel(status: string) {
  return {
    id: challengeId,
    challengerPersistentId: challengeId,
    challengeePersistentId: challengeId,
    status,
    stakeCoins: 50,
    challengerNotNowCount: 0,
    challengeeNotNowCount: 0,
    expiresAt: "",
    createdAt: "",
    updatedAt: "",
    challenger: opponent,
    challengee: opponent,
    promptReady: false,
  };
}

/**
 * Ranks run on from `firstRank`, and the id and the name are made from the rank: `leaders(3,
 * "Fox", 50)` gives Fox50, Fox51 and Fox52. Two calls with the same prefix and overlapping ranks
 * therefore describe the same player twice.
 */
function leaders(count: number, prefix: string, firstRank = 1) {
  return Array.from({ length: count }, (_, index) => ({
    rank: firstRank + index,
    elo: 1500,
    peakElo: null,
    wins: 1,
    losses: 1,
    total: 2,
    public_id: `${prefix}${firstRank + index}`,
    username: `[ABC] ${prefix}${firstRank + index}`,
    clanTag: "ABC",
  }));
}

describeInBrowser("duels and ranked matches", "index.html", ({ newPage }) => {
  /** The home screen of a player with an account. */
  async function openHome(): Promise<Page> {
    const page = await newPage();
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = {
        apiBase: "",
        gameEnv: "dev",
        numWorkers: 1,
        parityCapabilities: { challengeDuels: true },
      };
      localStorage.setItem("lang", "en");
      Object.assign(globalThis, { documentEvents: [] });
      for (const name of ["join-lobby", "matchmaking-join-cancelled"]) {
        // This script runs before the page's own, so its listeners come first, and stopping the
        // event here keeps it from listeners that the page adds to `document` later.
        document.addEventListener(name, (event) => {
          documentEvents.push([name, (event as CustomEvent).detail]);
          // The page must not try to join: there is no match.
          event.stopImmediatePropagation();
        });
      }
    });
    const jwt = await mintToken(7200);
    await reply(page, "/auth/refresh", { jwt });
    await reply(page, "/users/@me", {
      user: { email: "a@b.c" },
      player: { publicId: "me", leaderboard: { oneVone: { elo: 0 } } },
    });
    await reply(page, "/duels/challenges/active-commitment", { active: false });
    await page.routeWebSocket("**/duels/events**", () => {});
    await page.goto("");
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  // The path is matched against the end of the URL, so "/sync" covers each duel and "/exists" each
  // game. A later call for the same path takes over from an earlier one.
  const reply = (page: Page, path: string, json: unknown, status = 200) =>
    page.route(`**${path}`, (route) => route.fulfill({ status, json }));
  const raise = (page: Page, name: string, detail?: object) =>
    page.evaluate(
      ([type, value]) => {
        document.dispatchEvent(new CustomEvent(type, { detail: value }));
      },
      [name, detail] as const,
    );
  const eventsOf = (page: Page) => page.evaluate(() => documentEvents);
  const press = (page: Page, name: string) => page.getByRole("button", { name }).first().click();

  it("lead from matchmaking into a match, and can be cancelled", async () => {
    const page = await openHome();
    const sockets: WebSocketRoute[] = [];
    await page.routeWebSocket("**/matchmaking/join**", (socket) => {
      sockets.push(socket);
      // A "join" is confirmed with the queue; whatever else the page sends is answered with the
      // match. The assignment id counts the sockets: a1 for the search that is cancelled, a2 for
      // the second.
      socket.onMessage((text) => {
        const { type } = JSON.parse(String(text));
        const answer = { assignmentId: `a${sockets.length}`, offerExpiresAt: "", gameId };
        const next = type === "join" ? "queue-joined" : "match-assignment";
        socket.send(JSON.stringify({ type: next, ...answer }));
      });
    });
    const cancelled: string[] = [];
    await page.route("**/matchmaking/assignments/**", (route) => {
      const request = route.request();
      if (request.method() === "POST") cancelled.push(`${request.url()} ${request.postData()}`);
      return route.fulfill({ json: { status: "created" } });
    });
    await reply(page, `/api/game/${gameId}/exists`, { exists: true });

    await raise(page, "open-matchmaking");
    await page.getByText("Searching for an opponent…").waitFor();
    await page.getByText("Your ELO: 0").waitFor();
    await press(page, "Cancel");
    await page.locator("#page-play").waitFor();
    await expect
      .poll(() => cancelled)
      .toEqual([expect.stringMatching(/a1\/cancel {"reason":"client_cancelled"}$/)]);
    const [[name, { joinAttemptToken: afterCancel }]] = await eventsOf(page);
    expect(name).toBe("matchmaking-join-cancelled");

    await page.evaluate(() => documentEvents.splice(0));
    await raise(page, "open-matchmaking");
    await page.getByText("Searching for an opponent…").waitFor();
    // The offer makes the page send its answer, and the socket handler above replies to that with
    // the match.
    sockets[1].send(
      JSON.stringify({ type: "match-offer", assignmentId: "a2", offerExpiresAt: "" }),
    );
    await expect.poll(() => eventsOf(page)).toHaveLength(1);
    const [[join, detail]] = await eventsOf(page);
    expect([join, detail]).toMatchObject(["join-lobby", { gameID: gameId, source: "matchmaking" }]);
    expect(detail.joinAttemptToken).toBeGreaterThan(afterCancel ?? 0);

    // Leaving the matchmaking page for the match must not cancel the match.
    await page.evaluate(() => window.showPage?.("page-play"));
    expect(await eventsOf(page)).toHaveLength(1);
    expect(cancelled).toHaveLength(1);
    await page.close();
  });

  it("begin when both players are ready", async () => {
    const page = await openHome();
    const answers: string[] = [];
    await page.route("**/ready", (route) => {
      const answer = route.request().postData() ?? "";
      answers.push(answer);
      // The answer "not now" comes too late: the duel is over.
      return route.fulfill({
        json: duel("negotiating"),
        status: answer.includes("true") ? 200 : 409,
      });
    });
    const prompt = { challengeId, opponentDisplayName: opponent.displayName };
    const name = page.getByText("Grey Wolf");
    await page.waitForFunction(() => customElements.get("duel-challenge-start-modal"));

    await page.evaluate(() => document.body.classList.add("in-game"));
    await raise(page, "duel-challenge-prompt", prompt);
    await page.keyboard.press("Escape");
    await page.evaluate(() => document.body.classList.remove("in-game"));
    // During a game, the prompt is dropped rather than put off: nothing appears once the game is
    // over, and Escape has not been sent as an answer.
    expect([answers, await name.count()]).toEqual([[], 0]);

    await raise(page, "duel-challenge-prompt", prompt);
    await page.getByText("Opponent ELO: 0").waitFor();
    await press(page, "Start");
    const waiting = page.getByText("Waiting for opponent to press Start…");
    await waiting.waitFor();
    // After a lost connection, the service asks again.
    await raise(page, "duel-challenge-prompt", prompt);
    // The first answer comes from the button and the second from the page alone: a player who has
    // just pressed Start need not do so again.
    await expect.poll(() => answers).toEqual(['{"ready":true}', '{"ready":true}']);
    await expect.poll(() => page.getByRole("button", { name: "Not now" }).isEnabled()).toBe(true);
    expect(await waiting.count()).toBe(1);
    // After a long time, the player may be away, and has to press the button again.
    await page.evaluate(() => {
      // The original function is kept in `now`, or the new one would call itself without end. The
      // clock jumps ahead by 120,000 ms, which is two minutes.
      const { now } = Date;
      Date.now = () => now() + 120_000;
    });
    await raise(page, "duel-challenge-prompt", prompt);
    await page.getByRole("button", { name: "Start" }).press("Enter");
    await waiting.waitFor();

    // The opponent has answered "not now".
    await reply(page, "/duels/challenges/inbox", { acceptedWaiting: [duel("accepted")] });
    await raise(page, "duel-challenge-dismiss", { challengeId });
    await page.getByText("Your opponent isn't ready right now.").waitFor();

    await raise(page, "duel-challenge-prompt", prompt);
    // The game never starts, and the duel is over before the player can abandon it.
    await reply(page, "/exists", { exists: false });
    // The duel is still "starting" while the page waits to join. Further down it becomes
    // "aborted", so that the page can learn from `/sync` that the duel is over when `/abandon`
    // fails with 409.
    await reply(page, "/sync", duel("starting"));
    await reply(page, "/abandon", {}, 409);
    await raise(page, "duel-challenge-launch", { challengeId, gameId });
    await page.getByText("Joining game…").waitFor();
    await page.keyboard.press("Escape");
    await reply(page, "/sync", duel("aborted"));
    // The handler must be in place before the click, because Playwright dismisses a question that
    // nobody listens for.
    page.once("dialog", (dialog) => dialog.accept());
    await press(page, "Abandon");
    await page.locator("#page-play").waitFor();
    // Start, the repeated prompt and Enter make three. The launch and the Escape during "Joining
    // game…" have added no answer.
    expect(answers).toHaveLength(3);

    await raise(page, "duel-challenge-prompt", prompt);
    await name.waitFor();
    await page.keyboard.press("Escape");
    await page.locator("#page-play").waitFor();
    await raise(page, "duel-challenge-prompt", prompt);
    // This fourth answer is the first with `false`, and the route refuses it with 409. The page
    // explains that and must not show the opponent's name again, although the prompt was raised
    // once more.
    await expect.poll(() => answers[3]).toBe('{"ready":false}');
    await page.getByText("This challenge is no longer in a valid state.").waitFor();
    expect(await name.count()).toBe(0);
    await page.close();
  });

  it("are cancelled when a player who was ready goes to another page", async () => {
    const page = await openHome();
    const requests: string[] = [];
    let answerStart: () => void = () => {};
    // The resolve function is handed out, so the test decides when the request for Start gets its
    // response.
    const isStartAnswered = new Promise<void>((resolve) => {
      answerStart = resolve;
    });
    await page.route(`**/${challengeId}/*`, async (route) => {
      // The recorded text is the last part of the path and the body, as in `ready {"ready":true}`.
      // A request without a body gives "null".
      const action = `${route.request().url().split("/").pop()} ${route.request().postData()}`;
      requests.push(action);
      if (action.includes("true")) await isStartAnswered;
      // The opponent was ready, too, so it is too late for "not now".
      const status = action.includes("false") ? 409 : 200;
      await route.fulfill({ json: duel("starting"), status });
    });
    await page.waitForFunction(() => customElements.get("duel-challenge-start-modal"));
    await raise(page, "duel-challenge-prompt", { challengeId });
    await press(page, "Start");
    await expect.poll(() => requests).toHaveLength(1);
    await page.evaluate(() => window.showPage?.("page-settings"));
    await raise(page, "duel-challenge-prompt", { challengeId });
    expect(await page.evaluate(() => window.currentPageId)).toBe("page-settings");
    // While the first answer is still open, a new prompt neither brings the dialog back nor causes
    // a second request.
    expect(requests).toHaveLength(1);
    answerStart();
    await page.getByText("Duel join was cancelled.").waitFor();
    // The order matters: the page takes back its answer, is refused with 409, asks for the state,
    // gets "starting" and then abandons the duel.
    expect(requests).toEqual([
      'ready {"ready":true}',
      'ready {"ready":false}',
      "sync null",
      "abandon null",
    ]);
    await page.close();
  });

  it("begin even if the page itself finds the match while the player waits", async () => {
    const page = await openHome();
    const answers: unknown[] = [];
    await page.route("**/ready", (route) => {
      answers.push(route.request().postDataJSON());
      return route.fulfill({ json: duel("negotiating") });
    });
    const live = { ...duel("starting"), gameId };
    await reply(page, "/duels/challenges/inbox", { activeGame: live });
    await reply(page, "/sync", live);
    await reply(page, `/api/game/${gameId}/exists`, { exists: true });
    await page.waitForFunction(() => customElements.get("duel-challenge-start-modal"));
    await raise(page, "duel-challenge-prompt", { challengeId });
    await press(page, "Start");
    await page.getByText("Waiting for opponent to press Start…").waitFor();
    const commitment = { active: true, status: "starting", challengeId, gameId };
    // Until this line the reply from `openHome` holds, which says that no duel is active. It
    // changes before the next event, so that a question asked then finds the match.
    await reply(page, "/duels/challenges/active-commitment", commitment);
    await raise(page, "leave-lobby", { lobby: "another1" });
    await expect.poll(() => eventsOf(page)).toHaveLength(1);
    expect(answers).toEqual([{ ready: true }]);
    await page.close();
  });

  it("can be abandoned when their game never starts", async () => {
    const page = await openHome();
    // The declined duel must not count as pending, although it is among the incoming ones.
    const inbox = { activeGame: { ...duel("in_game"), gameId }, incoming: [duel("declined")] };
    await reply(page, "/duels/challenges/inbox", inbox);
    await reply(page, "/sync", duel("in_game"));
    await reply(page, "/abandon", duel("forfeited"));
    await page.waitForFunction(() => customElements.get("duel-challenge-inbox"));
    await page.evaluate(() => {
      document
        .querySelector("main")
        ?.replaceChildren(document.createElement("duel-challenge-inbox"));
    });
    await page.getByText("No pending duel challenges.").waitFor();
    const abandon = page.getByRole("button", { name: "Abandon" });

    await press(page, "Rejoin duel");
    // A timeout for another game must leave the button as it is. The one with the right `gameId`
    // below ends the joining, and Abandon can be clicked.
    await raise(page, "duel-challenge-join-timeout", { challengeId, gameId: "another1" });
    expect(await page.getByRole("button", { name: "Joining game…" }).isDisabled()).toBe(true);
    await raise(page, "duel-challenge-join-timeout", { challengeId, gameId });
    await reply(page, "/duels/challenges/inbox", {});
    await abandon.click();
    await page.getByRole("button", { name: "Rejoin duel" }).waitFor({ state: "detached" });
    await page.close();
  });

  it("have leaderboards that show one ranking at a time, and each player once", async () => {
    const page = await openHome();
    let answerLate: () => void = () => {};
    const isLate = new Promise<void>((resolve) => {
      answerLate = resolve;
    });
    // This ranking is held back until the other one is on the screen, so its late answer would
    // show up if the page still added it to the list.
    await page.route("**/leaderboard/public-lobby?page=1", async (route) => {
      await isLate;
      await route.fulfill({ json: { publicLobby: leaders(50, "slow") } });
    });
    await reply(page, "/leaderboard/ranked?page=1", { "1v1": leaders(50, "Fox") });
    // The second page begins with the last player of the first page.
    await reply(page, "/leaderboard/ranked?page=2", { "1v1": leaders(3, "Fox", 50) });

    await page.evaluate(() => window.showPage?.("page-leaderboard"));
    await page.getByText("Loading...").waitFor();
    await page.getByRole("tab", { name: "DUEL" }).click();
    const rows = page.locator("leaderboard-player-list [data-current-user]");
    await expect.poll(() => rows.count()).toBe(50);
    answerLate();
    await rows.last().scrollIntoViewIfNeeded();
    // The 50 players and 3 more make 52 rows, because Fox50 is on both pages.
    await expect.poll(() => rows.count()).toBe(52);
    expect(await page.getByText("[ABC] slow").count()).toBe(0);

    const reports: unknown[] = [];
    await page.route("**/moderation/name-reports", (route) => {
      reports.push(route.request().postDataJSON());
      return route.fulfill({ json: {} });
    });
    const report = rows.last().getByRole("button", { name: "Report" });
    // The first reason sends no report and leaves the button enabled; the second is sent and
    // disables it.
    for (const reason of [" ab ", "rude"]) {
      page.once("dialog", async (question) => {
        // This handler is set before the first question is accepted, because accepting opens the
        // question for the reason right away.
        page.once("dialog", (dialog) => dialog.accept(reason));
        await question.accept();
      });
      await report.click();
    }
    await expect.poll(() => report.isDisabled()).toBe(true);
    expect(reports).toEqual([
      expect.objectContaining({ reportedDisplayName: "Fox52", reason: "rude" }),
    ]);
    await page.close();
  });
});

/**
 * The declaration needs `var`, since `let` and `const` add no property to `globalThis`.
 */
declare global {
  var documentEvents: [string, { gameID?: string; joinAttemptToken?: number }][];
}
