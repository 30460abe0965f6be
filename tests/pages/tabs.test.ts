/*
 * Checks how several tabs of one browser context, which share cookies and storage, deal with one
 * player. The first test signs the player in while one tab is in a lobby and another is still
 * creating one; neither may lose its lobby, and the tabs outside of lobbies must show the account.
 * The second test closes the tab of a running match and expects a new tab to return to that match,
 * but not while the old tab is still open.
 */
import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { browserPath } from "../browser";
import { openBuiltServer } from "./openBuiltSite";
import { Player } from "./Player";

describe.skipIf(!browserPath)("the tabs of a browser", () => {
  let browser: Browser;

  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });

  afterAll(() => browser?.close());

  test("share one player, but stay in their lobbies when the player signs in", async () => {
    const { origin, backend } = await openBuiltServer();
    const context = await browser.newContext({ reducedMotion: "reduce" });
    const openTab = async () => (await Player.at(await context.newPage(), "Red Fox", origin)).page;
    const [first, idle, host] = [await openTab(), await openTab(), await openTab()];
    await host.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.waitForURL(/\/game\/\w{8}/);
    const lateHost = await openTab();
    // Holds back the creation of this lobby until the first tab shows the account, so that the
    // sign-in happens in the middle of it. The route must be set before the page for hosts is
    // opened.
    await lateHost.route("**/create_game/**", async (route) => {
      await first.locator("#nav-account-email-badge").waitFor();
      await route.continue();
    });
    await lateHost.evaluate(() => window.showPage?.("page-host-lobby"));

    const accountId = await backend.accounts.create("+989121234567");
    // The session is opened in the backend and handed to the browser as a cookie, without the
    // sign-in form. Only the first tab is loaded again; the idle one has to notice the change by
    // itself.
    const name = "duskward_refresh_token";
    const value = await backend.sessions.open(accountId);
    await context.addCookies([{ name, value, url: origin }]);
    await first.goto(origin);
    for (const page of [first, idle]) await page.locator("#nav-account-email-badge").waitFor();
    expect(new URL(host.url()).pathname).toContain("/game/");
    await lateHost.waitForURL(/\/game\/\w{8}/);

    // Accepts a question about leaving the lobby, which Playwright would otherwise dismiss.
    // Outside of the lobby, this tab shows the account as well.
    host.on("dialog", (question) => void question.accept());
    await host.evaluate(() => window.showPage?.("page-play"));
    await host.locator("#nav-account-email-badge").waitFor();
    await context.close();
  });

  test("reopen the match in which the installed app was closed, in one tab only", async () => {
    const { origin } = await openBuiltServer();
    const context = await browser.newContext({ reducedMotion: "reduce" });
    await context.addInitScript(() =>
      Object.defineProperty(navigator, "standalone", { value: true }),
    );
    const openApp = async () => Player.at(await context.newPage(), "Red Fox", origin);
    const host = await openApp();
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=/);
    await Player.open(browser, "Blue Fox", host.page.url());
    await host.see("2 Players");
    await host.press("Compact Map");
    await host.press("Start Game");
    await host.playUntil(20);

    const { page: idle } = await openApp();
    // The result isn't needed. Waiting for it gives lock requests that the page made earlier time
    // to be handled before the storage is read.
    await idle.evaluate(() => navigator.locks.query());
    expect(await idle.evaluate(() => sessionStorage.getItem("quellmark.lastLobby"))).toBeNull();
    await idle.close();

    // The turn must be read while the page is still open. The new tab starts at the site's origin,
    // without a link to the match, and has to get at least this far.
    const lastTurn = await host.lastTurn();
    await host.page.close();
    await (await openApp()).playUntil(lastTurn);
    await context.close();
  });
});
