/*
 * Drives the account page and the profiles in a real browser, with the answers of the services
 * faked by routes. Each test opens its own page through `openHome`, which starts signed out, and
 * then replaces single answers to move the story on. Several steps depend on order: an answer must
 * be in place before the page asks for it, and a wait must begin before the action that ends it.
 */
import type { Page, Route } from "playwright-core";
import { expect, it } from "vitest";
import { mintToken } from "../src/client/api/testing/FakeServices";
import { describeInBrowser } from "./browser";

const user = { phone: "+989121234567" };

/**
 * The id is part of the name, so that a test can tell whose profile is shown. The flag gives the
 * page a picture to load.
 */
function profile(publicId: string) {
  return {
    publicId,
    displayName: `Player ${publicId}`,
    createdAt: "2025-03-04T10:00:00Z",
    level: 1,
    xp: 0,
    xpToNextLevel: 100,
    leaderboard: {
      publicLobby: { rating: 1000, wins: 0, losses: 0, games: 0 },
      oneVone: { elo: 1000, wins: 0, losses: 0 },
    },
    tierBadges: [],
    soloMedals: [],
    featuredCosmetics: { flag: { code: "new_york", name: "New York" } },
    cosmeticCounts: { patterns: 0, flags: 1 },
  };
}

describeInBrowser("the account page and profiles", "index.html", ({ newPage }) => {
  // Playwright asks the newest matching route first, so a second reply for the same path replaces
  // the earlier one.
  const reply = (page: Page, path: string, json: unknown, status = 200) =>
    page.route(`**${path}`, (route) => route.fulfill({ status, json }));

  async function openHome(fragment = ""): Promise<Page> {
    const page = await newPage();
    // Runs before the page's own scripts, and again on each later navigation, so a reload keeps
    // these settings.
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = {
        apiBase: "",
        gameEnv: "dev",
        parityCapabilities: { achievements: true },
      };
      localStorage.setItem("lang", "en");
    });
    // Must be set before the page opens, so that loading finds no session to restore.
    await reply(page, "/auth/refresh", { error: { code: "no_refresh_token" } }, 401);
    await page.goto(fragment);
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  it("lets a new player sign in by phone and choose a name", async () => {
    const page = await openHome();
    // The page may load the account at any time, so the services must know the name once it is saved.
    const account = { user, player: { publicId: "me", displayName: "" } };
    // The reply for the account below refers to the object `account` itself. When the name is
    // changed in it later, later answers contain the new name.
    await reply(page, "/auth/otp/request", { accountExists: false });
    await reply(page, "/auth/otp/verify", { jwt: await mintToken(7200), isNewUser: true });
    await reply(page, "/users/@me", account);
    await page.evaluate(() => window.showPage?.("page-account"));
    await page.getByPlaceholder("Mobile number").fill("0912 123 4567");
    await page.getByRole("checkbox").check();
    await page.getByRole("button", { name: "Send code" }).click();
    await page.getByPlaceholder("000000").fill("123456");
    await page.keyboard.press("Enter");

    // The field for the name has the focus. An empty name is refused.
    await page.getByText("Welcome! Choose a unique display name").waitFor();
    const name = page.locator("#account-username-input input").last();
    // The focus may arrive shortly after the text, so this is polled. The key presses that follow
    // go to whichever field has it.
    await expect.poll(() => name.evaluate((field) => field === document.activeElement)).toBe(true);
    await page.keyboard.press("Enter");
    await page.getByText("Invalid display name length or characters.").waitFor();

    // The emoji counts as two UTF-16 units, so the length is 32 + 1 + 2 = 35.
    const displayName = "Fox-with-a-name-of-35-characters 🦊";
    await reply(page, "/users/@me/display-name", { error: { code: "taken" } }, 409);
    await page.keyboard.type(displayName);
    await page.keyboard.press("Enter");
    await page.getByText("That name is already taken.").waitFor();
    // New data of the account must not overwrite what the player has typed.
    await page.evaluate(
      (detail) => document.dispatchEvent(new CustomEvent("userMeResponse", { detail })),
      account,
    );
    // Takes precedence over the refusal above, so the second attempt succeeds. The name is stored
    // before the answer goes out.
    await page.route("**/users/@me/display-name", (route) => {
      account.player.displayName = displayName;
      return route.fulfill({ json: account });
    });
    // The name is not typed again, so this saves what the field kept after the refusal and the new
    // account data.
    await page.keyboard.press("Enter");
    await page.getByText("Display name saved.").waitFor();
    expect(await name.inputValue()).toBe(displayName);

    // The practice page knows the account, too, although its code loads after the account's data.
    await reply(page, "/auth/refresh", { jwt: await mintToken(7200) });
    // The refresh now returns a token, so this reload starts signed in.
    await page.goto("");
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    await page.evaluate(() => window.showPage?.("page-single-player"));
    await page.getByRole("switch", { name: "Show medals" }).waitFor();
    await page.close();
  });

  it("warns guests before they lose coins by clearing the session", async () => {
    const page = await openHome();
    const wallet = { kind: "guest", dailyClaimAvailable: true, starterAlreadyApplied: true };
    await reply(page, "/auth/guest/token", { jwt: await mintToken(7200, { level: "guest" }) });
    await page.evaluate(() => window.showPage?.("page-account"));
    // Replaces the wallet's answer first and then asks the page to load it again. The other way
    // round, the page could still get the old one.
    const loadWallet = async (record: object) => {
      await reply(page, "/wallet/me", { ...wallet, ...record });
      await page.evaluate(() => document.dispatchEvent(new Event("wallet-refresh-requested")));
    };
    // Either reason is enough for a warning: more than 120 coins, or a stake, even with just 20
    // coins.
    for (const record of [{ balance: 121 }, { balance: 20, hasStake: true }]) {
      await loadWallet(record);
      // The listener must exist before the click, because an open dialog blocks the page until it
      // is answered.
      const refusal = page.waitForEvent("dialog").then((question) => question.dismiss());
      await page.getByRole("button", { name: "Clear session" }).click();
      await refusal;
    }

    // Exactly 120 coins without a stake is the limit at which the session is cleared without a
    // question.
    await loadWallet({ balance: 120, hasStake: false });
    const logout = page.waitForRequest("**/auth/logout");
    await page.getByRole("button", { name: "Clear session" }).click();
    await logout;
    await page.close();
  });

  it("shows the profile that was opened last, and returns home when it is closed", async () => {
    const page = await openHome();
    const delayed: Route[] = [];
    // Keeps the request open without an answer, so that the test decides when it arrives.
    await page.route("**/player/a", (route) => void delayed.push(route));
    await reply(page, "/player/b", profile("b"));
    const openProfile = (publicId: string) =>
      page.evaluate((id) => {
        location.hash = `#profile/${id}`;
      }, publicId);
    await openProfile("a");
    // Profile "a" must have been requested before "b" is opened, or the answers would not come in
    // the wrong order.
    await expect.poll(() => delayed.length).toBe(1);
    await openProfile("b");
    await page.getByRole("heading", { name: "Player b" }).waitFor();
    const arrived = page.waitForResponse("**/player/a");
    await delayed[0].fulfill({ json: profile("a") });
    // Waits until the late answer has been received completely. Checking earlier would prove
    // nothing.
    await (await arrived).finished();
    await page.getByRole("img", { name: "New York" }).waitFor();
    expect(await page.getByRole("heading", { name: "Player" }).allTextContents()).toContain(
      "Player b",
    );
    // The code in the profile is in small letters, but the file name has capitals, so the page
    // must translate it.
    expect(await page.getByRole("img", { name: "New York" }).getAttribute("src")).toBe(
      "/flags/New_York.svg",
    );

    await page.keyboard.press("Escape");
    await page.waitForFunction(() => window.currentPageId === "page-play");
    // Closing must also clear the fragment, or the address would still point to the profile.
    expect(new URL(page.url()).hash).toBe("");
    await page.close();
  });
});
