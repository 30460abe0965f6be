/*
 * Drives the game's page in a real browser and checks navigation, history, loading of maps and
 * code, and what happens when the start goes wrong. Routes stand in for the server, and
 * `preparePage` runs inside the browser before the page's own scripts to provide settings, a home
 * screen and, if wanted, the phone. Tests of the running game begin with `start`, which waits
 * until the start is complete. Tests of the start itself use `open`, which returns as soon as the
 * document arrives.
 */
import type { Page, Route } from "playwright-core";
import { expect, it } from "vitest";
import type { UsernameInput } from "../src/client/account/name/UsernameInput";
import { describeInBrowser } from "./browser";

describeInBrowser("the page of the game", "index.html", ({ openPage }) => {
  interface Conditions {
    /** Whether the page runs in the phone app. */
    isPhone?: boolean;
    width?: number;
    /** Requests to this address fail. */
    missing?: string;
    /** Requests to this address are never answered. */
    unanswered?: string;
  }
  const allCode = "**/assets/*.js";

  // The page is opened once before anything is prepared. Init scripts and routes only affect what
  // is loaded after they are added, so the reload at the end is what puts the conditions into
  // force.
  async function open({ isPhone, width = 1366, missing, unanswered }: Conditions = {}) {
    const page = await openPage("", { width, height: 768 });
    await page.addInitScript(preparePage, isPhone);
    await page.route("**/api/**", (route) => route.fulfill({ json: { game_env: "dev" } }));
    await page.route("**/auth/refresh", (route) => route.fulfill({ status: 401, json: {} }));
    // Playwright tries the route added last first. These two therefore come after the general
    // ones, so that a test can, for example, leave the sign-in request unanswered although a route
    // above answers it with 401.
    if (missing) await page.route(missing, (route) => route.abort());
    // A handler that neither answers nor aborts leaves the request pending.
    if (unanswered) await page.route(unanswered, () => {});
    // The clock has to be in place before the reload, so that it also controls the timers that the
    // page sets while it starts.
    if (isPhone) await page.clock.install();
    // Waiting for the load event would never end when a script or style sheet stays unanswered.
    await page.reload({ waitUntil: "commit" });
    return page;
  }

  async function start(conditions?: Conditions) {
    const page = await open(conditions);
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  // Does nothing if the page has not defined the function yet, so call it after `start`.
  const showPage = (page: Page, id: string) => page.evaluate((name) => window.showPage?.(name), id);
  // Returns a list rather than one name, so that two pages that are visible at once make a test
  // fail.
  const shown = (page: Page) =>
    page.evaluate(() =>
      [...document.querySelectorAll("#page-play, .page-content")]
        .filter((element) => element.checkVisibility())
        .map(({ id }) => id),
    );

  it("shows something before its style sheet is loaded", async () => {
    const page = await open({ unanswered: "**/assets/*.css" });
    // Runs in the browser, which adds this entry once it has drawn some content.
    const isPainted = () => performance.getEntriesByName("first-contentful-paint").length > 0;
    await page.waitForFunction(isPainted);
    await page.close();
  });

  it("loads the code of the home screen in few files", async () => {
    const page = await open();
    expect(await page.locator('link[rel="modulepreload"]').count()).toBeLessThan(5);
    await page.close();
  });

  it("shows one page at a time, and ignores unknown and unavailable pages", async () => {
    const page = await start();
    expect(await shown(page)).toEqual(["page-play"]);
    await showPage(page, "page-language");
    await page.getByRole("heading", { name: "Select language" }).waitFor();
    await showPage(page, "page-of-yesterday");
    expect(await shown(page)).toEqual(["page-language"]);

    // Not awaited here: the listener must be waiting before the page is requested below, and the
    // promise settles only when the message arrives.
    const refusal = page.evaluate(
      () =>
        new Promise((resolve) =>
          addEventListener("show-message", ({ detail }) => resolve(detail), { once: true }),
        ),
    );
    await showPage(page, "page-events");
    expect(await refusal).toMatchObject({ color: "yellow", duration: 6000 });
    expect(await shown(page)).toEqual(["page-language"]);

    // A click on the content must leave the page open. The events sent to the page element itself,
    // which is then their target, must close it.
    const select = page.getByRole("heading", { name: "Select language" });
    await select.click();
    expect(await shown(page)).toEqual(["page-language"]);
    await page.locator("#page-language").dispatchEvent("pointerdown");
    await page.locator("#page-language").dispatchEvent("click");
    expect(await shown(page)).toEqual(["page-play"]);
    await page.close();
  });

  it("closes a page with the browser's back button, and stays on the site", async () => {
    const page = await start();
    const open = async (id: string) => {
      await page.locator(`desktop-nav-bar [data-page="${id}"]`).click();
      expect(await shown(page)).toEqual([id]);
    };
    await open("page-settings");
    await open("page-account");
    await page.goBack();
    // Settings were opened first, yet one step back from the account page leads home: pages chosen
    // in the navigation bar take each other's place in the history. The check is repeated because
    // the browser reports a step in the history with a delay.
    await expect.poll(() => shown(page)).toEqual(["page-play"]);
    // The flag belongs to the running document, so leaving the site would have lost it.
    expect(await page.evaluate(() => globalThis.__APP_BOOTSTRAP_COMPLETE__)).toBe(true);
    await page.close();
  });

  it("closes the menu with the browser's back button, and then the page that it opened", async () => {
    const page = await start({ width: 390 });
    const menu = page.locator("#sidebar-menu");
    const openMenu = () => page.locator("#hamburger-btn").click();
    await openMenu();
    await page.keyboard.press("Escape");
    // Closing the menu with a key must also take its entry out of the history. Otherwise the next
    // press of the back button would be spent on a menu that is already closed.
    await expect.poll(() => page.evaluate(() => history.state)).toBeNull();
    await openMenu();
    await page.goBack();
    await menu.waitFor({ state: "hidden" });
    await openMenu();
    // The page takes over the menu's place in the history, so that a single step back leads home
    // and not to the menu.
    await menu.locator('[data-page="page-settings"]').click();
    expect(await shown(page)).toEqual(["page-settings"]);
    await page.goBack();
    await expect.poll(() => shown(page)).toEqual(["page-play"]);
    expect(await page.evaluate(() => globalThis.__APP_BOOTSTRAP_COMPLETE__)).toBe(true);
    await page.close();
  });

  it("opens a page at its top, unless the player returns from a page that it opened", async () => {
    const page = await start();
    const open = () => page.locator('desktop-nav-bar [data-page="page-help"]').click();
    const scroll = page.locator("#page-help .app-page-scroll");
    const position = () => scroll.evaluate(({ scrollTop }) => scrollTop);
    await open();
    await scroll.evaluate((element) => element.scrollTo(0, 400));
    // Opened on top of the help page and not through the navigation bar, so one step back returns
    // to the help page, which must still be at 400.
    await showPage(page, "page-troubleshooting");
    await page.goBack();
    await expect.poll(() => shown(page)).toEqual(["page-help"]);
    expect(await position()).toBe(400);
    await page.goBack();
    await expect.poll(() => shown(page)).toEqual(["page-play"]);
    // The help page was closed in between, so this counts as a new visit and begins at the top.
    await open();
    expect(await position()).toBe(0);
    await page.close();
  });

  it("returns to the page that the address names", async () => {
    const page = await start();
    const profile = "#profile/AbCd1234";
    await page.evaluate((hash) => location.assign(hash), profile);
    await expect.poll(() => shown(page)).toEqual(["page-profile"]);
    // The first round leaves the settings with the browser's button alone, the second presses the
    // page's own button before it. Both must end at the profile with its address restored, and the
    // second round starts from where the first one ended.
    for (const closesItself of [false, true]) {
      await page.locator('desktop-nav-bar [data-page="page-settings"]').click();
      // The settings have no address of their own, so the profile's must disappear while they are
      // open.
      expect(new URL(page.url()).hash).toBe("");
      if (closesItself) await page.getByRole("button", { name: "Back" }).click();
      await page.goBack();
      await expect.poll(() => shown(page)).toEqual(["page-profile"]);
      expect(new URL(page.url()).hash).toBe(profile);
    }
    // One step is enough to reach home, which shows that the two rounds above left no extra
    // entries behind.
    await page.goBack();
    await expect.poll(() => shown(page)).toEqual(["page-play"]);
    expect(new URL(page.url()).hash).toBe("");
    await page.goForward();
    await expect.poll(() => shown(page)).toEqual(["page-profile"]);
    await page.close();
  });

  it("loads two maps at a time, and none for a card that is no longer visible", async () => {
    const page = await start();
    const requests: Route[] = [];
    // The requests are collected and stay unanswered, so the test decides when a map finishes
    // loading. `void` drops the number that `push` returns.
    await page.route("**/maps/*/manifest.json*", (route) => void requests.push(route));
    // The page also requests the chosen map, which must not count here.
    await page.route("**/maps/world/*", (route) => route.abort());
    await showPage(page, "page-single-player");
    await page.getByRole("tab", { name: "All" }).click();
    // Nothing has been answered yet, so the count stops at the limit of two.
    await expect.poll(() => requests.length).toBe(2);
    const lastCard = page.locator("map-display").last();
    await lastCard.scrollIntoViewIfNeeded();
    // The browser reports in the next frame which cards are no longer visible.
    await page.evaluate(
      () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))),
    );
    let answered = 0;
    // Answers at most one waiting request per call and tells whether the last card has its
    // picture. The counter moves only when a request was there, so a call that comes too early
    // skips none.
    const answerNext = async () => {
      const next = requests[answered];
      if (next) answered++;
      await next?.fulfill({ json: { name: "Map", nations: [] } });
      return lastCard.locator("img").isVisible();
    };
    await expect.poll(answerNext).toBe(true);
    // If cards that were scrolled past kept their place in the queue, nearly all maps would load
    // before the last one. With 40 cards, for example, fewer than 20 requests are allowed.
    expect(requests.length).toBeLessThan((await page.locator("map-display").count()) / 2);
    await page.close();
  });

  it("keeps the number of nations that the player sets while the map is loading", async () => {
    const page = await start();
    const requests: Route[] = [];
    await page.route("**/maps/africa/manifest.json*", (route) => void requests.push(route));
    await showPage(page, "page-single-player");
    const options = page.locator("single-player-modal");
    await options.locator("map-display", { hasText: "Africa" }).click();
    await options.getByRole("button", { name: "Compact Map" }).click();
    const nations = options.getByRole("slider", { name: "Nations" });
    // Home selects the lowest value and the arrow goes one step up, so the player has chosen 1
    // before the map's manifest is answered.
    for (const key of ["Home", "ArrowRight"]) await nations.press(key);
    await expect.poll(() => requests.length).toBeGreaterThan(0);
    // The page may have asked more than once, and every waiting request gets the same map with one
    // nation.
    for (const request of requests) {
      await request.fulfill({ json: { name: "Africa", nations: [{ name: "Chad" }] } });
    }
    // On a compact map, the default for this map would be 0 nations.
    await expect.poll(() => nations.getAttribute("aria-valuetext")).toBe("1 (map default)");
    await page.close();
  });

  it("loads the pictures of maps again that failed without a network", async () => {
    const page = await start();
    await page.route("**/maps/*/manifest.json*", (route) =>
      route.fulfill({ json: { name: "Map", nations: [] } }),
    );
    const missing = "**/maps/*/thumbnail.webp*";
    await page.route(missing, (route) => route.abort());
    await showPage(page, "page-single-player");
    const card = page.locator("map-display").first();
    await card.getByText("Error").waitFor();
    await page.unroute(missing);
    // A real picture is needed here, because the check below requires an image that the browser
    // can decode.
    await page.route(missing, (route) => route.fulfill({ path: "public/images/RandomMap.webp" }));
    // The network never really went away, so the test sends the event that makes the page try
    // again.
    await page.evaluate(() => dispatchEvent(new Event("online")));
    const picture = card.locator("img");
    await expect
      .poll(() => picture.evaluate((img) => "naturalWidth" in img && img.naturalWidth))
      .toBeGreaterThan(0);
    await page.close();
  });

  it("translates an open page into the chosen language", async () => {
    const page = await start();
    const name = page.locator("#guest-username-input");
    // A name of two letters leaves a message at the field, which must be translated along with the
    // open page.
    await name.evaluate((input: UsernameInput) => input.applyStoredUsername("ab"));
    await showPage(page, "page-troubleshooting");
    await page.getByRole("heading", { name: "Troubleshooting" }).waitFor();
    await page.evaluate(() =>
      dispatchEvent(new CustomEvent("language-selected", { detail: { lang: "fa" } })),
    );
    await page.getByRole("heading", { name: "عیب‌یابی" }).waitFor();
    // The message mentions 3 letters, and after the change of language its digit must be Persian
    // too.
    expect(await name.getByText("۳ حرف").count()).toBe(1);
    await page.close();
  });

  it("shows a spinner until the code of a page is loaded", async () => {
    // The star covers the part of the file name that changes with the build. The file is requested
    // when the page is shown, so the start completes without it.
    const page = await start({ unanswered: "**/assets/LanguageModal-*.js" });
    await showPage(page, "page-language");
    // The spinner is a pseudo-element, which a locator cannot find, so its computed style is read
    // from the page element.
    const turns = await page
      .locator("#page-language")
      .evaluate((empty) => getComputedStyle(empty, "::before").animationIterationCount);
    expect(turns).toBe("infinite");
    await page.close();
  });

  it("loads what a match needs in advance, in case the connection breaks when it begins", async () => {
    const page = await open();
    const files = [
      "assets/browserWorker-*.js",
      "images/CityIconWhite.svg",
      "images/ExitIconWhite.svg",
    ];
    // Only requests that begin after this call are noticed. That is why the test uses `open`,
    // which returns while the page is still loading, and not `start`.
    await Promise.all(files.map((file) => page.waitForRequest(`**/${file}`)));
    await page.close();
  });

  it("returns home when the code of a page does not load", async () => {
    const page = await start({ missing: "**/assets/LanguageModal-*.js" });
    await showPage(page, "page-language");
    await page.waitForFunction(() => window.currentPageId === "page-play");
    expect(await shown(page)).toEqual(["page-play"]);
    await page.close();
  });

  it("reports errors during the start, except those of browser extensions", async () => {
    // With this request pending the start never completes, so `start` would wait in vain. The
    // earlier flag is awaited instead.
    const page = await open({ unanswered: "**/auth/refresh" });
    await page.waitForFunction(() => globalThis.__APP_BOOT_OK__);
    const alert = page.getByRole("alert");
    // Raises the window's error event without making this call itself fail.
    await page.evaluate(() => reportError(new Error("MetaMask: no wallet")));
    expect(await alert.isVisible()).toBe(false);
    // `void` keeps the promise from being returned. Playwright would otherwise wait for it and
    // handle the rejection, and the page would never see it as unhandled.
    await page.evaluate(() => void Promise.reject(new Error("no home")));
    await alert.waitFor();
    expect(await alert.getAttribute("data-error-code")).toBe("unhandled_rejection");

    // The home screen still appears, without an answer from the sign-in service.
    await page.waitForFunction(() => window.currentPageId === "page-play");
    expect(await page.evaluate(() => globalThis.__APP_BOOTSTRAP_COMPLETE__)).toBe(false);
    await page.close();
  });

  it("opens and closes the menu of a narrow window without the game's code", async () => {
    const page = await open({ missing: allCode, width: 390 });
    await page.waitForFunction(() => !document.documentElement.matches(".preload"));
    // The code that draws the real button is blocked in this test, so a button with the same id
    // takes its place.
    await page.evaluate(() => {
      const button = document.body.appendChild(document.createElement("button"));
      button.id = "hamburger-btn";
      button.textContent = "Menu";
    });
    const menu = page.getByRole("dialog");
    // The window is 390 pixels wide, so a click at 380 lands beside the menu. Opening it twice
    // also shows that it works again after being closed.
    for (const close of [() => page.keyboard.press("Escape"), () => page.mouse.click(380, 400)]) {
      await page.locator("#hamburger-btn").dispatchEvent("click");
      await menu.waitFor();
      // The menu must take the focus each time it opens.
      expect(await menu.evaluate((element) => element === document.activeElement)).toBe(true);
      await close();
      await menu.waitFor({ state: "hidden" });
    }
    await page.close();
  });

  // The last column is the time in milliseconds after which the error must appear. Code that fails
  // to load is reported without waiting, code that never arrives after 20 seconds, and code that
  // began to run but does not finish after 45.
  it.each([
    ["fails to load", { missing: allCode }, false, 0],
    ["never arrives", { unanswered: allCode }, false, 20_000],
    ["hangs", { unanswered: allCode }, true, 45_000],
  ])("shows an error in the phone app when the code %s", async (_, trouble, isRunning, time) => {
    const page = await open({ isPhone: true, ...trouble });
    const error = page.getByRole("alert").getByRole("button");
    if (time > 0) {
      await page.locator("#app-startup-shell").waitFor();
      // No code has arrived, so the test sets the flag by hand to look like a start that began and
      // then hung.
      if (isRunning) await page.evaluate(() => (globalThis.__APP_BOOT_OK__ = true));
      // For a limit of 45 seconds this runs 40, when no error may be visible yet, and the
      // remaining 5 follow below.
      await page.clock.runFor(time - 5000);
      expect(await error.isVisible()).toBe(false);
      await page.clock.runFor(5000);
    }
    await error.waitFor();
    expect(await page.locator("#app-startup-shell").isVisible()).toBe(false);
    await page.close();
  });

  it("closes the menu, then the page and then the app with the phone's back button", async () => {
    const page = await start({ isPhone: true });
    const exits = () => page.evaluate(() => globalThis.phone.exits);
    // Reports that the browser has nothing to go back to, so the app has to decide from its own
    // state what to close.
    const goBack = () =>
      page.evaluate(() => globalThis.phone.send("backButton", { canGoBack: false }));
    await showPage(page, "page-language");
    await page.getByRole("heading", { name: "Select language" }).waitFor();
    await page.evaluate(() => globalThis.__toggleSidebar?.());
    // This press is used up by the menu, so the page below it must still be open.
    await goBack();
    expect(await shown(page)).toEqual(["page-language"]);
    await goBack();
    expect(await shown(page)).toEqual(["page-play"]);
    expect(await exits()).toBe(0);
    await goBack();
    expect(await exits()).toBe(1);
    await page.close();
  });
});

/** Runs in the page before its own code, in place of the server and the phone app. */
function preparePage(isPhone: boolean | undefined): void {
  globalThis.__RUNTIME_AUTH_CONFIG__ = {
    apiBase: "",
    jwtAudience: "localhost",
    gameEnv: "dev",
    authMode: "self-host",
  };
  localStorage.setItem("lang", "en");
  // The tests look for the home screen by its id, so one is added if the document has none by now.
  addEventListener("DOMContentLoaded", () => {
    if (document.getElementById("page-play")) return;
    const home = document.createElement("div");
    home.id = "page-play";
    home.textContent = "Home";
    document.querySelector("main-layout")!.prepend(home);
  });
  // Without the bridge below, the page behaves as it does in a browser.
  if (!isPhone) return;
  // Holds one listener per event name, so a later one replaces the earlier.
  const listeners = new Map<string, (event: object) => void>();
  // The tests' side of the phone. Sending an event that the app does not listen for throws, which
  // makes the test fail.
  const phone = { send: (name: string, event: object) => listeners.get(name)!(event), exits: 0 };
  const App = {
    addListener: (name: string, listener: (event: object) => void) => listeners.set(name, listener),
    exitApp: () => phone.exits++,
  };
  Object.assign(globalThis, { phone, phoneBridge: { platform: "android", plugins: { App } } });
}

declare global {
  // `var` is required, because `let` and `const` would not become properties of `globalThis`.
  var phone: { send(name: string, event: object): void; exits: number };
}
