/*
 * Plays one match in three browser engines and checks that their simulations agree. The host runs
 * in Chromium, and the guests in Firefox and WebKit open the host's link. All three click on the
 * same place and play past turn 300; then the state hashes of each guest are compared with the
 * host's for the turns that both have. Each engine has its own driver, so the same steps are
 * written in different ways.
 */
import { type Browser, chromium } from "playwright-core";
import puppeteer, { type Browser as Firefox } from "puppeteer-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { browserPath } from "../browser";
import { findProgram, programs } from "../programs";
import { openBuiltServer } from "./openBuiltSite";
import { MAX_WAIT_MS, Player, preparePage } from "./Player";
import { hasWebKit, WebKit } from "./WebKit";

const firefoxPath = findProgram(programs.firefox);

describe.skipIf(!browserPath || !firefoxPath || !hasWebKit)("Chromium, Firefox and WebKit", () => {
  let browser: Browser;
  let firefox: Firefox;
  let webKit: WebKit;
  // The longer limit covers the start of three browsers, one after the other.
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
    firefox = await puppeteer.launch({
      browser: "firefox",
      executablePath: firefoxPath ?? undefined,
    });
    webKit = await WebKit.open();
  }, 60_000);
  afterAll(() => Promise.all([browser?.close(), firefox?.close(), webKit?.close()]));

  test("play the same match", async () => {
    const { origin } = await openBuiltServer({ matchTimes: { ...quickTimes, turn: 50 } });
    const host = await Player.open(browser, "Red Fox", origin);
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=/);

    const guest = await firefox.newPage();
    guest.setDefaultTimeout(MAX_WAIT_MS);
    await guest.evaluateOnNewDocument(preparePage, "Blue Fox");
    await guest.goto(host.page.url());
    await guest.locator("::-p-text(Skip)").click();

    // In WebKit, no script can run before the page's own code. So the test stores the name and the
    // language on another page of the site first.
    await webKit.goto(`${origin}/privacy-policy.html`);
    await webKit.evaluate(preparePage, "Green Fox");
    await webKit.goto(host.page.url());
    // The stored values outlast the navigation, but whatever preparePage sets on the window does
    // not, so it runs again.
    await webKit.evaluate(preparePage, "Green Fox");
    await webKit.press("Skip");

    await host.see("3 Players");
    await host.press("Compact Map");
    await host.press("Start Game");
    await host.playUntil(5);
    for (const page of [host.page, guest]) await page.mouse.click(640, 240);
    await webKit.click(640, 240);

    // By turn 300, the players' lands have met.
    await host.playUntil(300);
    // Entries of an array can be passed from the page to the test, while a Map would lose its
    // content on the way. The test builds the Map again.
    const report = () => [...reportedHashes];
    for (const ask of [() => guest.evaluate(report), () => webKit.evaluate(report)]) {
      const hashes = async () => new Map(await ask());
      // Without hashes the maximum is -Infinity, so the poll simply goes on.
      await expect
        .poll(async () => Math.max(...(await hashes()).keys()), { timeout: MAX_WAIT_MS })
        .toBeGreaterThan(300);
      const expected = await host.hashes();
      const shared = [...(await hashes())].filter(([turn]) => expected.has(turn));
      // Two empty lists would be equal too, so a minimum of shared turns is required.
      expect(shared.length).toBeGreaterThan(25);
      expect(shared).toEqual(shared.map(([turn]) => [turn, expected.get(turn)]));
    }
  });
});
