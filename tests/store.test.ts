/*
 * Opens the whole game in a browser for a signed-in player and checks buying, claiming and paying
 * against fake services. `openGame` sets up the answers and sends the page's service calls through
 * the test process. A test then changes single answers, uses the store like a player, and compares
 * the messages, the browser's storage and the recorded requests. The list of owned items is
 * shared: a fake purchase adds to it, and the next profile answer contains it.
 */
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import cosmetics from "../public/cosmetics/cosmetics.json";
import { FakeServices, foreignPage, mintToken } from "../src/client/api/testing/FakeServices";
import { describeInBrowser } from "./browser";

const site = "http://localhost";

const wallet = {
  balance: 9000,
  kind: "verified",
  dailyClaimAvailable: false,
  starterAlreadyApplied: true,
};

describeInBrowser("the store and the wallet", "index.html", ({ newPage }) => {
  // `openGame` replaces both values, so a test must call it before it sets answers of its own.
  let services: FakeServices;
  let flares: string[];

  /** Opens the game for a signed-in player. */
  async function openGame(): Promise<Page> {
    services = new FakeServices();
    flares = [];
    const { void_storm } = cosmetics.patterns;
    const patterns = {
      ...cosmetics.patterns,
      void_storm: { ...void_storm, affiliateCode: "foxy" },
    };
    const jwt = await mintToken(3600, { issuer: site });
    // The profile answer is a function so that it reads the owned items anew at each request. A
    // fixed object would not be built again after a purchase.
    services
      .on("/cosmetics.json", { ...cosmetics, patterns })
      .on("/auth/refresh", { jwt })
      .on("/users/@me", () => ({ user: { phone: "+98" }, player: { publicId: "p", flares } }))
      .on("/users/@me/profile-prefs", {})
      .on("/referrals/me", { code: "fox", link: "" })
      .on("/wallet/me", wallet);

    const page = await newPage();
    // This script runs before the page's own scripts, and again after each navigation. The list of
    // messages therefore starts empty when the player comes back from a payment.
    await page.addInitScript((apiBase) => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = { apiBase, jwtAudience: "game", gameEnv: "dev" };
      localStorage.setItem("lang", "en");
      Object.assign(globalThis, { toasts: [] });
      addEventListener("show-message", ({ detail }) => toasts.push(String(detail.message)));
    }, site);
    // Calls to the services match, but ordinary files do not: "/cosmetics.json" is caught, while a
    // path that starts with "/cosmetics/" is left alone.
    const paths = /^\/(auth|users|wallet|payments|referrals|\.well-known|cosmetics\.json)\b/;
    await page.route(
      (url) => paths.test(url.pathname),
      async (route) => {
        const request = route.request();
        // The request is repeated from the test process, where the fake services can answer and
        // record it.
        const reply = await fetch(request.url(), {
          method: request.method(),
          headers: request.headers(),
          body: request.postData(),
        });
        const headers = Object.fromEntries(reply.headers);
        await route.fulfill({ status: reply.status, headers, body: await reply.text() });
      },
    );
    await page.goto("");
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  const showPage = (page: Page, id: string) => page.evaluate((name) => window.showPage?.(name), id);
  const toastsOf = (page: Page) => page.evaluate(() => toasts);
  const stored = (page: Page, key: string) =>
    page.evaluate((name) => localStorage.getItem(name), key);
  const skin = (page: Page, name: string, palette: string) =>
    page.locator("pattern-button").filter({ hasText: name }).filter({ hasText: palette });
  // A body can be read just once. Reading a copy lets a test ask for the same requests repeatedly,
  // as `expect.poll` does.
  const bodyOf = (path: string) =>
    Promise.all(services.requestsTo(path).map((request) => request.clone().json()));

  /** Clicks a button twice before the page can remove it. */
  const pressTwice = (scope: Locator, name: RegExp) =>
    scope.getByRole("button", { name }).evaluate((button: HTMLElement) => {
      // Both clicks happen within one script, so the page's asynchronous work cannot run between
      // them. The page itself has to refuse the second one.
      button.click();
      button.click();
    });
  const isHome = (page: Page) => page.waitForFunction(() => window.currentPageId === "page-play");

  it("sells a skin once, and then selects it", async () => {
    const page = await openGame();
    services.on("/wallet/purchase-cosmetic", () => {
      flares.push("pattern:hex_grid:ocean");
      return { alreadyOwned: false, balance: 6500, flare: "" };
    });
    await showPage(page, "page-item-store");
    const ocean = skin(page, "Hex Grid", "Ocean");
    await pressTwice(ocean, /Buy/);
    await ocean.getByRole("button", { name: /Buy/ }).waitFor({ state: "detached" });
    // Two clicks, but a single request.
    expect(await bodyOf("/wallet/purchase-cosmetic")).toEqual([
      {
        kind: "pattern",
        patternName: "hex_grid",
        colorPaletteName: "ocean",
        idempotencyKey: expect.stringMatching(/^[\da-f-]{36}$/),
      },
    ]);

    // The Buy button is gone, so the button that is left on the tile is the one that selects the
    // skin.
    await ocean.getByRole("button").click();
    await isHome(page);
    expect(await stored(page, "territoryPattern")).toBe("pattern:hex_grid:ocean");
    expect(await toastsOf(page)).toEqual(["Hex Grid (Ocean) is yours now!", expect.any(String)]);
    // The request may follow after the page has changed, so the check is repeated until it has
    // arrived.
    await expect
      .poll(() => bodyOf("/users/@me/profile-prefs"))
      .toEqual([{ featuredPatternFlare: "pattern:hex_grid:ocean" }]);
    await page.close();
  });

  it("shows what the player has when the answer to a purchase or a claim is lost", async () => {
    const page = await openGame();
    /** The service changes the balance, but a proxy answers in its place. */
    const loseAnswer = (changes: Partial<typeof wallet>) => {
      // Changes are laid over the original wallet. The later claim gives no `dailyClaimAvailable`,
      // so that falls back to false.
      services.on("/wallet/me", { ...wallet, ...changes });
      return foreignPage(502);
    };
    services
      .on("/wallet/purchase-cosmetic", () => {
        flares.push("pattern:hex_grid:ocean");
        return loseAnswer({ balance: 6500, dailyClaimAvailable: true });
      })
      .on("/wallet/daily-claim", () => loseAnswer({ balance: 6600 }));
    await showPage(page, "page-item-store");
    const buy = skin(page, "Hex Grid", "Ocean").getByRole("button", { name: /Buy/ });
    await buy.click();
    // The player sees an error, yet the button disappears: the page has to ask again what the
    // player owns and not rely on the lost answer.
    await buy.waitFor({ state: "detached" });
    expect(await toastsOf(page)).toEqual(["The payment could not be started. Try again."]);

    await showPage(page, "page-add-balance");
    const coins = page.locator("add-balance-modal");
    await coins.getByText("6,500").waitFor();
    await coins.getByRole("button", { name: "Claim coins" }).click();
    await coins.getByText("6,600").waitFor();
    await page.close();
  });

  it("shows an affiliate's skins, all skins or the flags, depending on how it was opened", async () => {
    const page = await openGame();
    // "Void" is already part of "Void Storm", so the palette does not narrow the search. Without
    // `first`, several tiles could match and the click target would be unclear.
    const reserved = skin(page, "Void Storm", "Void").first().getByRole("button", { name: /Buy/ });
    await page.evaluate(() => {
      location.hash = "#affiliate=foxy";
    });
    await reserved.waitFor();
    // Leaving and opening the store again in the usual way must drop the affiliate's choice, so
    // the reserved skin disappears.
    await showPage(page, "page-play");
    await showPage(page, "page-item-store");
    await reserved.waitFor({ state: "detached" });

    await showPage(page, "page-play");
    await page.evaluate(() => document.dispatchEvent(new Event("flag-input-click")));
    await page.getByText("9,000 coins").waitFor();
    await page.close();
  });

  it("says why a purchase fails, and then sells the flag once", async () => {
    const page = await openGame();
    // The answers are used in turn: the first purchase is refused for lack of coins, and the
    // second succeeds.
    services.on(
      "/wallet/purchase-cosmetic",
      new Response("territory_patterns.not_enough_coins", { status: 402 }),
      () => {
        flares.push("flag:de");
        return { alreadyOwned: false, balance: 0, flare: "flag:de" };
      },
    );
    await showPage(page, "page-item-store");
    await page.getByRole("button", { name: "Flags" }).click();
    await page.getByPlaceholder("Search flag").pressSequentially("GERMANY");
    // The pattern is tied to the start of the text, so a tile that mentions the name further on
    // does not match.
    const germany = page.locator(".flag-tile").filter({ hasText: /^\s*Germany/ });
    await pressTwice(germany, /Buy/);
    await page.waitForFunction(() => toasts.length > 0);
    expect(await toastsOf(page)).toEqual(["You do not have enough coins for this."]);
    expect(await stored(page, "flag")).toBeNull();

    // The button must work again after the refusal. Four clicks in total lead to two requests.
    await pressTwice(germany, /Buy/);
    await isHome(page);
    // The item is called "flag:de", but the stored value is the bare code. Unlike the skin, the
    // flag is selected without another click.
    expect(await stored(page, "flag")).toBe("de");
    expect(services.requestsTo("/wallet/purchase-cosmetic")).toHaveLength(2);
    await page.close();
  });

  it("leads to the payment page, and confirms the payment when the player returns", async () => {
    const page = await openGame();
    // The payment address leads straight back to the game, as if the player had already paid.
    services
      .on("/payments/cpsa/packs", { enabled: true, packs: [{ id: "a", amountRial: 1, coins: 1 }] })
      .on("/payments/cpsa/coin-pack/create", {
        payUrl: `${site}/index.html?payment=success&tab=2`,
      });
    await showPage(page, "page-add-balance");
    await page.getByRole("button", { name: "Buy 1 coins" }).click();
    // Just the payment's own parameter is removed from the address; `tab=2` has to survive.
    await page.waitForURL(`${site}/index.html?tab=2`);
    expect(await toastsOf(page)).toEqual(["Payment received. Your coins are in your wallet!"]);
    await page.close();
  });
});
