/*
 * Plays two signed-in players against each other on a built site, first in a ranked match and then
 * in a duel, and compares the coins and ratings in the backend with fixed numbers. signIn prepares
 * an account before its page opens, and returns the page with a function that reads the account's
 * standing. The steps share one server and build on each other: the duel starts from the standings
 * that the ranked match has left, and the last duel, which is abandoned, must leave them as they
 * were after the first one.
 */
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { browserPath } from "../browser";
import { openBuiltServer } from "./openBuiltSite";
import { MAX_WAIT_MS } from "./Player";

type Server = Awaited<ReturnType<typeof openBuiltServer>>;

/** Opens the home screen for a player with an account, in a separate browser session. */
async function signIn(browser: Browser, server: Server, phone: string, name: string) {
  const { origin, backend } = server;
  const context = await browser.newContext({ reducedMotion: "reduce" });
  // These requests share their cookies with the pages of the context, so a session that the server
  // opens in its answer also holds for the page below.
  const post = (path: string, data: object) => context.request.post(origin + path, { data });
  await post("/auth/otp/request", { phone });
  // lastCode takes no phone number. So the code is read right after this player's own request, and
  // the test signs the players in one after the other.
  await post("/auth/otp/verify", { phone, code: server.lastCode() });
  const account = await backend.accounts.findBy("phone", phone);
  if (!account) throw new Error("The player has no account.");
  await backend.accounts.rename(account.id, name);
  const tutorial = { tutorialKey: "core_v1", status: "skipped" as const, currentStep: 0 };
  await backend.database
    .insertInto("tutorials")
    .values({ playerId: account.id, startedAt: 0, updatedAt: 0, ...tutorial })
    .execute();

  // Runs before the page's own scripts, also after later navigations. The test finds buttons and
  // messages by their English texts.
  await context.addInitScript(() => localStorage.setItem("lang", "en"));
  context.setDefaultTimeout(MAX_WAIT_MS);
  const page = await context.newPage();
  // Without a listener, Playwright dismisses dialogs, which would answer the page's questions with
  // no.
  page.on("dialog", (dialog) => void dialog.accept());
  await openHome(page, origin);
  const standing = async () => ({
    coins: (await backend.ledger.wallet(account.id)).balance,
    elo: (await backend.ratings.of("1v1", account.id))?.rating,
  });
  return { page, standing };
}

async function openHome(page: Page, origin: string): Promise<void> {
  await page.goto(origin);
  // The load event, for which goto waits, can come before the app has finished starting.
  await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
}

const press = (page: Page, name: RegExp) => page.getByRole("button", { name }).first().click();

/** Scrolls to the card first: a click on a card outside of the middle only moves the cards. */
async function searchOpponent(page: Page): Promise<void> {
  const card = page.getByRole("button", { name: /^1v1 Duel/ }).first();
  await card.evaluate((element) => element.scrollIntoView({ inline: "center" }));
  // This matches only when the card is marked as the current one, so the click waits until the
  // scrolling has taken effect.
  await page.locator("[aria-current=true]", { hasText: "1v1 Duel" }).click();
}

const waitForMatch = (page: Page) => page.locator("body.in-game > canvas").waitFor();

describe.skipIf(!browserPath)("two rivals", () => {
  let browser: Browser;

  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });

  afterAll(() => browser?.close());

  test("play a ranked match, and then a duel", async () => {
    // With such short turns, a player who gives no orders would be conquered during a longer absence.
    const matchTimes = { ...quickTimes, turn: 20, absence: 5000 };
    const server = await openBuiltServer({ matchTimes });
    const fox = await signIn(browser, server, "+989120000001", "Red Fox");
    const owl = await signIn(browser, server, "+989120000002", "Grey Owl");
    const rivals = [fox, owl];

    const standings = () => Promise.all(rivals.map(({ standing }) => standing()));

    /** The player who leaves loses the match. */
    const playUntilOwlLeaves = async () => {
      // Owl may leave only after both pages have entered the match. At the end both go back to the
      // home screen, where the next search or duel begins.
      await Promise.all(rivals.map(({ page }) => waitForMatch(page)));
      await owl.page.goto("about:blank");
      await fox.page.getByText("You Won!").waitFor();
      for (const { page } of rivals) await openHome(page, server.origin);
    };

    for (const { page } of rivals) await searchOpponent(page);
    await playUntilOwlLeaves();
    // The ratings end 16 points above and below 1000. The poll allows for a result that is stored
    // after fox's page has shown the win.
    await expect.poll(standings, { timeout: MAX_WAIT_MS }).toEqual([
      { coins: 100, elo: 1016 },
      { coins: 100, elo: 984 },
    ]);

    const beginDuel = async () => {
      await fox.page.evaluate(() => window.showPage?.("page-leaderboard"));
      await fox.page.getByRole("tab", { name: "DUEL" }).click();
      // Both names appear once the list has loaded.
      for (const name of ["Red Fox", "Grey Owl"]) await fox.page.getByText(name).first().waitFor();
      await press(fox.page, /^Challenge$/);
      await owl.page.evaluate(() => window.showPage?.("page-account"));
      await press(owl.page, /^Accept$/);
      for (const { page } of rivals) await press(page, /^Start$/);
    };
    await beginDuel();
    await playUntilOwlLeaves();
    // The duel moves 50 coins and 15 points from owl to fox: 100 + 50 = 150 and 1016 + 15 = 1031.
    const afterDuel = [
      { coins: 150, elo: 1031 },
      { coins: 50, elo: 969 },
    ];
    await expect.poll(standings, { timeout: MAX_WAIT_MS }).toEqual(afterDuel);

    /** The message that fox still sees after another one has ended. */
    const lastingMessage = async () => {
      // The added message has a duration of 0, so the text read afterwards is that of a message
      // which is still in force, or empty if there is none.
      await fox.page.evaluate(() => {
        const detail = { message: "Copied", duration: 0 };
        dispatchEvent(new CustomEvent("show-message", { detail }));
      });
      return fox.page.locator("heads-up-message [role=status]").innerText();
    };

    // One of the players can't join the match.
    await owl.page.route("**/exists", (route) => route.abort());
    await beginDuel();
    // Fox keeps waiting while owl's requests are aborted, until owl abandons the duel.
    await expect.poll(lastingMessage, { timeout: MAX_WAIT_MS }).toBe("Joining game…");
    await press(owl.page, /^Abandon$/);
    await fox.page.getByText("Duel join was cancelled.").waitFor();
    await expect.poll(lastingMessage).toBe("");
    // A cancelled duel costs neither coins nor points.
    await expect.poll(standings, { timeout: MAX_WAIT_MS }).toEqual(afterDuel);
  });
});
