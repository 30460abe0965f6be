/*
 * Loads the start page of the game and checks its event board, announcements and news. `openHome`
 * answers the services from an object that each test adjusts, so the tests decide what the page
 * learns from them and when. It returns after the app has started, and from then on `openBoard`
 * can switch to the events. Some tests change the answers or call an element directly to imitate
 * later replies.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import type { EventBoardModal } from "../src/client/competitive/events/EventBoardModal";
import { publicLobbyTiers } from "../src/protocol/lobby/tiers";
import { ActiveEventsResponseSchema } from "../src/protocol/services/events";
import { describeInBrowser } from "./browser";

describeInBrowser("news and events", "index.html", ({ newPage }) => {
  // The facts are spread last, so they override the defaults. Without any, the event is live and
  // belongs to the tier `public_10`.
  const eventOf = (id: string, facts: object) => ({
    id,
    slug: id,
    titleEn: `Event ${id}`,
    titleFa: "",
    startsAt: "2026-03-01T15:00:00Z",
    endsAt: "2026-03-04T15:00:00Z",
    status: "live",
    tier: "public_10",
    ...facts,
  });
  // Points fall by one with each rank, so a row can be recognized by its points: rank 57 has 1000
  // - 57 = 943.
  const entryOf = (rank: number) => ({
    rank,
    username: `Player ${rank}`,
    public_id: `p${rank}`,
    points: 1000 - rank,
    wins: 0,
    secondPlaces: 0,
    thirdPlaces: 0,
    eliminations: 0,
    survivalMinutes: 0,
  });

  /** The answers of the services. A test may change them while the page is open. */
  interface Services {
    events: object;
    lobbies: object[];
    announcements: object[];
    changelog: string;
    lastSeenVersion?: string;
  }

  async function openHome(changes: Partial<Services>): Promise<Page> {
    const services: Services = {
      events: { event: null },
      lobbies: [],
      announcements: [],
      changelog: "",
      ...changes,
    };
    // The start script and all routes are registered before `goto`, since the page sends its first
    // requests while it loads.
    const page = await newPage();
    // Runs before the page's own scripts, which find configuration and language in place. Without
    // a last seen version the key stays unset, as on a first visit.
    await page.addInitScript((version) => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = { apiBase: "", gameEnv: "dev", numWorkers: 1 };
      localStorage.setItem("lang", "en");
      if (version !== undefined) localStorage.setItem("last-seen-version", version);
    }, services.lastSeenVersion);
    await page.route("**/auth/**", (route) => route.fulfill({ status: 401, json: {} }));
    await page.route("**/events/active", (route) => route.fulfill({ json: services.events }));
    await page.route("**/events/*/leaderboard?*", (route) => {
      const { pathname, searchParams } = new URL(route.request().url());
      // For "/events/old/leaderboard" the parts are an empty one, "events", "old" and
      // "leaderboard", so index 2 is the id.
      const id = pathname.split("/")[2];
      // Returns as many rows as the page asks for, ranked from 1. With a limit of 50, the player's
      // own rank 57 lies outside them and is sent separately.
      const entries = Array.from({ length: Number(searchParams.get("limit")) }, (_, index) =>
        entryOf(index + 1),
      );
      const event = eventOf(id, { status: "locked" });
      return route.fulfill({ json: { event, entries, currentUserEntry: entryOf(57) } });
    });
    // The reply is built anew for each request from the array that the test passed in. A test that
    // pushes to its array changes the next reply.
    await page.route("**/announcements/feed?*", (route) =>
      route.fulfill({ json: { announcements: services.announcements } }),
    );
    await page.route("**/changelog.md?*", (route) => route.fulfill({ body: services.changelog }));
    // No server is behind this socket. The page receives a single message, with a list for each
    // tier, of which only `public_10` can hold lobbies.
    await page.routeWebSocket("**/w0/lobbies", (socket) => {
      const games = Object.fromEntries(publicLobbyTiers.map((tier) => [tier, [] as object[]]));
      games.public_10 = services.lobbies;
      socket.send(JSON.stringify({ serverTime: Date.now(), games }));
    });
    await page.goto("");
    // `openBoard` calls `showPage` only if it exists, so without this wait it could silently do
    // nothing.
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  const openBoard = async (page: Page) => {
    await page.evaluate(() => window.showPage?.("page-events"));
    return page.locator("event-board-modal");
  };

  it("show the standings of the last event below the next event", async () => {
    const page = await openHome({
      events: {
        event: null,
        recent: eventOf("old", { status: "locked" }),
        scheduled: eventOf("new", { status: "scheduled", secondsUntilStart: 90061 }),
      },
    });
    const board = await openBoard(page);
    await board.getByRole("heading", { name: "Event new" }).waitFor();
    const play = board.locator("event-board-play-cta button");
    expect(await play.isDisabled()).toBe(true);
    // 90061 seconds are 86400 + 3600 + 60 + 1, that is one day, one hour and one minute. The last
    // second is not shown.
    expect(await play.innerText()).toMatch(/event not started\s+starts in 1d 1h 1m/i);

    // Waiting for the request begins before the click, because a request sent earlier would be
    // missed.
    const standings = page.waitForRequest(/events\/old\/leaderboard\?offset=0&limit=50/);
    await board.getByRole("button", { name: "View Full" }).click();
    await standings;
    await board.getByText("Standings are final").waitFor();
    // The 50 requested rows and the separate row of the player make 51.
    expect(await board.locator("tbody tr").count()).toBe(51);
    const own = board.locator("tbody [data-current-user=true]");
    expect(await own.innerText()).toMatch(/#57\s+Player 57\s+943 pts/);
    await page.close();
  });

  it("lead back to the home screen when the player cannot join the event's lobby", async () => {
    const startsAt = Date.now() + 90_000;
    // Lobby and event have the same tier, so there is a lobby to play when the button is pressed.
    const lobby = { gameID: "AbCd1234", numClients: 7, startsAt, publicGameType: "public_10" };
    const event = eventOf("now", { secondsRemaining: 600 });
    const page = await openHome({ events: { event }, lobbies: [lobby] });
    const board = await openBoard(page);
    await board.getByRole("button", { name: "Play now" }).click();
    await board.waitFor({ state: "hidden" });
    expect(await page.locator("play-page").isVisible()).toBe(true);
    await page.close();
  });

  it("reload the balance once, when the prizes of an event are paid", async () => {
    const events = { event: eventOf("now", {}), recent: eventOf("last", { status: "rewarded" }) };
    const page = await openHome({ events });
    const board = await openBoard(page);
    await board.getByRole("heading", { name: "Event now" }).waitFor();
    // The schema turns the replies into the form that the board expects, and rejects them here if
    // the test data don't fit.
    const replies = ["locked", "rewarded", "rewarded"].map((status) =>
      ActiveEventsResponseSchema.parse({ event: null, recent: eventOf("now", { status }) }),
    );
    // The page also reloads the balance for other reasons, but not while this function runs.
    const reloads = await board.evaluate((element: EventBoardModal, replies) => {
      let count = 0;
      document.addEventListener("wallet-refresh-requested", () => count++);
      return replies.map((reply) => {
        element.applyActivePayload(reply);
        return count;
      });
    }, replies);
    expect(reloads).toEqual([0, 1, 1]);
    await page.close();
  });

  it("show announcements one by one until the player dismisses them, but not during a match or before it", async () => {
    const announcements: object[] = [];
    const page = await openHome({ announcements });
    const board = await openBoard(page);
    // The announcements can only appear once their element is defined, so the test waits for that
    // before it adds any.
    await page.waitForFunction(() => customElements.get("announcement-modal"));
    for (const titleEn of ["First", "Second"]) {
      announcements.push({ id: titleEn, kind: "update", severity: "info", titleEn });
    }
    // Stands for the player's return to the tab, at which the page asks for the announcements
    // again. The function runs in the page when it is passed to `evaluate`.
    const reloadAnnouncements = () => document.dispatchEvent(new Event("visibilitychange"));
    await page.evaluate(reloadAnnouncements);
    const title = (name: string) =>
      page.locator("announcement-modal").getByRole("heading", { name });
    await title("First").waitFor();
    // Escape closes the announcement without dismissing it, so it returns by itself. The board
    // behind it must not react to the same key.
    await page.keyboard.press("Escape");
    await title("First").waitFor({ state: "detached" });
    await title("First").waitFor();
    expect(await board.isVisible()).toBe(true);

    const dismiss = page.locator("announcement-modal .o-button", { hasText: "Dismiss" });
    await dismiss.click();
    await title("Second").waitFor();
    // A second press on Escape would leave the lobby.
    await page.evaluate(() => window.showPage?.("page-join-lobby"));
    await title("Second").waitFor({ state: "detached" });
    await page.evaluate(reloadAnnouncements);
    // That something doesn't appear can't be awaited, so the test gives the reply a fixed time to
    // arrive.
    await page.waitForTimeout(500);
    expect(await title("Second").count()).toBe(0);
    // Making way for the lobby did not count as dismissing, so the second announcement returns on
    // another page.
    await openBoard(page);
    await page.evaluate(reloadAnnouncements);
    await title("Second").waitFor();
    await page.evaluate(() => document.body.classList.add("in-game"));
    await title("Second").waitFor({ state: "detached" });
    await page.evaluate(() => document.body.classList.remove("in-game"));
    await page.evaluate(reloadAnnouncements);
    await dismiss.click();
    // The dismissal is stored under the id of the announcement, which here equals its title.
    await page.waitForFunction(() => localStorage.getItem("announcementSeen:Second") === "true");
    await page.close();
  });

  it("open after an update, and without dangerous markup", async () => {
    const changelog = "🚅 **Features**\n\n- A <b onclick='x()'>map</b><script>x()</script>";
    // The last seen version differs from the running one, which makes the news open without a
    // press.
    const page = await openHome({ changelog, lastSeenVersion: "v1.3.2" });
    const news = page.locator("news-modal");
    await news.getByRole("heading", { name: "🚅 Features" }).waitFor();
    // The bold tag may stay but must lose its handler, and the script has to vanish completely, as
    // nothing may follow the closing tag.
    expect(await news.locator("li").innerHTML()).toMatch(/A <b>map<\/b>$/);
    // The running version has replaced the old one. It is stored with its final line break, which
    // the pattern requires.
    expect(await page.evaluate(() => localStorage.getItem("last-seen-version"))).toMatch(/^v.+\n$/);

    await news.getByRole("button", { name: "Credits" }).click();
    // The trial click fails if the news cover the credits.
    await page
      .locator("credits-modal")
      .getByText("OpenStreetMap contributors")
      .click({ trial: true });
    await page.close();
  });
});
