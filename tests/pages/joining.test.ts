/*
 * Follows the ways into a match and out of it: invitation links, reloads, the back button, events
 * in the page and links with parameters. The tests share one browser, but each opens its own site
 * and pages. They check what players see, and also the address, the stored sessions and the state
 * hashes, since these show whether the page really joined, left or caught up.
 */
import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { JoinLobbyDetail } from "../../src/client/session/JoinLobbyDetail";
import { browserPath } from "../browser";
import { openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";
import { localMatch } from "./startLocalMatch";

describe.skipIf(!browserPath)("the way into a match", () => {
  let browser: Browser;

  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });

  afterAll(() => browser?.close());

  test("leads friends from a link into a lobby", async () => {
    const origin = await openBuiltSite();
    const host = await Player.open(browser, "Red Fox", origin);
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    // The link can be read only after the page has put the lobby into its address.
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=&s=\w{5}$/);
    const link = host.page.url();
    const guest = await Player.open(browser, "Blue Fox", link);
    const stranger = await Player.open(browser, "Grey Fox", link);
    await host.see("3 Players");

    // The browser's back button leads from another page into the lobby again.
    await guest.page.locator('desktop-nav-bar [data-page="page-settings"]').click();
    await host.see("2 Players");
    await guest.page.goBack();
    await host.see("3 Players");

    // The menu asks the host before it closes the lobby. Playwright answers "no".
    for (const item of ['[data-page="page-account"]', "header-wallet-chip"]) {
      await host.page.locator(`desktop-nav-bar ${item}`).click();
      await host.see("3 Players");
    }

    await host.press("Compact Map");
    await host.press("Teams");
    for (const { page } of [guest, stranger]) await page.getByText("Assigned Teams").waitFor();

    // The listener must exist before the press, as the question comes in response to it. `once`
    // accepts just this dialog, so later ones get the default answer again.
    host.page.once("dialog", (question) => void question.accept());
    await host.press("Remove Grey Fox");
    await stranger.see("The host removed you from the game.");
    expect(new URL(stranger.page.url()).pathname).toBe("/");

    // After a reload, the host is still the host, and the options are the same.
    await host.page.reload();
    await host.page.getByRole("button", { name: "Compact Map", pressed: true }).waitFor();
    await guest.see("2 Players");
    await host.press("Start Game");
    for (const player of [host, guest]) await player.playUntil(20);

    await guest.page.reload();
    // The guest has to get past the turn that the host had reached at this moment, so it must have
    // caught up with the match.
    await guest.playUntil(await host.lastTurn());
    const expected = await host.hashes();
    // The two pages may have reported different turns, so only common ones are compared. If the
    // guest has turns 10, 20 and 30 and the host has 10 and 20, then 10 and 20 remain.
    const shared = [...(await guest.hashes())].filter(([turn]) => expected.has(turn));
    // Without this check, the loop below would also pass with no common turns at all.
    expect(shared.length).toBeGreaterThan(3);
    for (const [turn, hash] of shared) expect(hash).toBe(expected.get(turn));

    // After a player has left the match, the page no longer remembers it.
    guest.page.on("dialog", (question) => void question.accept());
    await guest.page.evaluate(() => history.back());
    await guest.page.waitForURL(`${origin}/`);
    const kept = () => localStorage.getItem("duskward_active_game_sessions");
    expect(await guest.page.evaluate(kept)).toBe("{}");
  });

  test("refunds the fee when a player leaves a lobby, also after a reload", async () => {
    const home = `${await openBuiltSite()}/`;
    const player = await Player.open(browser, "Red Fox", home);
    const { page } = player;
    const seeCoins = (hasText: string) =>
      page.locator("header-wallet-chip:visible", { hasText }).waitFor();
    // Joining costs a fee, which shows as a balance of 90 coins. A balance of 100 later means that
    // the fee came back.
    const join = async () => {
      await player.press("Go to card 5");
      await page.getByRole("button", { name: "Play", exact: true }).click();
      await seeCoins("90");
    };
    await join();
    // The first reload is interrupted while the page asks whether the lobby exists.
    const lobbyCheck = "**/api/game/*/exists";
    let isAnswered = false;
    // Until `isAnswered` is true, the handler neither continues nor fulfils the request, so the
    // page keeps waiting for an answer.
    await page.route(lobbyCheck, (route) => (isAnswered ? route.continue() : undefined));
    // Waiting starts together with the reload, so the request can't slip by before anyone listens
    // for it.
    await Promise.all([page.waitForRequest(lobbyCheck), page.reload()]);
    isAnswered = true;
    await page.reload();
    await page.locator("join-lobby-modal").getByText("1 Player").waitFor();
    await page.evaluate(() => window.showPage?.("page-play"));
    await seeCoins("100");

    // Opening the home address leaves the lobby, and a reload does not lead back into it.
    await join();
    await page.goto(home);
    await seeCoins("100");
    await page.reload();
    await seeCoins("100");
    expect(await page.evaluate(() => window.currentPageId)).toBe("page-play");
  });

  test("leads into one match at a time, and out of it again", async () => {
    const { page } = await Player.open(browser, "Red Fox", `${await openBuiltSite()}/`);
    const home = page.url();
    const map = page.locator("body.in-game > canvas");
    const config = { bots: 0, nations: "disabled", randomSpawn: true } as const;
    const gameStarts: string[] = [];
    page.on("console", (message) => {
      // The id in this console message tells which match the page really starts to join.
      const id = /^joining lobby: gameID: (\w+)/.exec(message.text())?.[1];
      if (id) gameStarts.push(id);
    });

    // All events come at once, so that the page can't join the first match in between.
    await page.evaluate(
      ([first, second, third]) => {
        // This code runs inside the page, so the match details come in as an argument and `join`
        // is defined here.
        const join = (detail: JoinLobbyDetail) =>
          document.dispatchEvent(new CustomEvent("join-lobby", { detail }));
        join(first);
        document.dispatchEvent(new Event("leave-lobby"));
        join(second);
        join(third);
      },
      ["notwant1", "notwant2", "wanted01"].map((gameID) => localMatch(gameID, config)),
    );
    await map.waitFor();
    // The first match was left and the second was replaced by the third, so neither may appear
    // here.
    expect(gameStarts).toEqual(["wanted01"]);
    const address = page.url();
    expect(address).toContain("/game/wanted01");

    // The page asks before a player with land leaves the match.
    await page.locator("control-panel").getByRole("slider").waitFor();
    await map.click({ position: { x: 300, y: 300 } });
    const question = page.waitForEvent("dialog");
    await page.evaluate(() => history.back());
    await (await question).dismiss();
    // After the refusal, the address must be that of the match again, although the page had gone
    // back in its history.
    await page.waitForURL(address);
    expect(await map.count()).toBe(1);

    // A link that is opened during the match leads out of the match to its own page.
    await page.evaluate(() => {
      // `pushState` changes the address without an event, so the event below has to tell the page
      // about the link.
      history.pushState(null, "", "/w0/game/notthere");
      dispatchEvent(new CustomEvent("app-url-opened", { detail: { url: location.href } }));
    });
    await page.locator("#lobbyIdInput").waitFor();
    expect(await map.count()).toBe(0);
    await page.getByRole("button", { name: "Close" }).first().dispatchEvent("click");
    await page.locator("#page-play").waitFor();
    expect(page.url()).toBe(home);
  });

  test("follows links when the page opens, and while it is open", async () => {
    const page = await browser.newPage();
    const alerts: string[] = [];
    page.on("dialog", (dialog) => {
      // The messages are kept for the last check, and accepting each dialog lets the page
      // continue.
      alerts.push(dialog.message());
      void dialog.accept();
    });
    const site = await openBuiltSite();
    await page.addInitScript(() => localStorage.setItem("lang", "en"));
    // One address combines a referral code between encoded spaces, an unrelated parameter and a
    // failed purchase. The page must store the code as "ABC" without the spaces and keep only
    // `x=1`.
    await page.goto(`${site}/?ref=%20ABC%20&x=1#purchase-completed?status=false`);
    await page.waitForURL(`${site}/?x=1`);
    expect(await page.evaluate(() => localStorage.getItem("duskward_referral_code"))).toBe("ABC");

    await page.evaluate(() => {
      // A new hash does not reload the page, so this tests links that arrive while it is open.
      location.hash = "#purchase-completed?status=true&product=coins";
    });
    await page.waitForURL(`${site}/?x=1`);
    await page.evaluate(() => {
      location.hash = "#token-login?token-login=abc";
    });
    await page.getByText("Signing you in").waitFor();
    expect(page.url()).toBe(`${site}/?x=1`);
    // Only the failed purchase may open a dialog. The successful one and the login must not add
    // another.
    expect(alerts).toEqual(["purchase failed"]);
  });
});
