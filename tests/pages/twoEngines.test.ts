import { type Browser, chromium } from "playwright-core";
import puppeteer, { type Browser as Firefox } from "puppeteer-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { quickTimes } from "../../src/server/testing/quickTimes";
import { browserPath } from "../browser";
import { findProgram, programs } from "../programs";
import { openBuiltServer } from "./openBuiltSite";
import { Player, preparePage } from "./Player";

const firefoxPath = findProgram(programs.firefox);

describe.skipIf(!browserPath || !firefoxPath)("Chromium and Firefox", () => {
  let browser: Browser;
  let firefox: Firefox;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
    firefox = await puppeteer.launch({
      browser: "firefox",
      executablePath: firefoxPath ?? undefined,
    });
  }, 60_000);
  afterAll(() => Promise.all([browser?.close(), firefox?.close()]));

  test("play the same match", async () => {
    const { origin } = await openBuiltServer({ matchTimes: { ...quickTimes, turn: 50 } });
    const host = await Player.open(browser, "Red Fox", origin);
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=/);

    const guest = await firefox.newPage();
    await guest.evaluateOnNewDocument(preparePage, "Blue Fox");
    await guest.goto(host.page.url());
    await guest.locator("::-p-text(Skip)").click();
    await host.see("2 Players");
    await host.press("Compact Map");
    await host.press("Start Game");
    await host.playUntil(5);
    for (const page of [host.page, guest]) await page.mouse.click(640, 240);

    // Long enough for everybody to have met.
    await host.playUntil(300);
    const hashes = async () => new Map(await guest.evaluate(() => [...reportedHashes]));
    await expect.poll(async () => Math.max(...(await hashes()).keys())).toBeGreaterThan(300);
    const expected = await host.hashes();
    const shared = [...(await hashes())].filter(([turn]) => expected.has(turn));
    expect(shared.length).toBeGreaterThan(25);
    expect(shared).toEqual(shared.map(([turn]) => [turn, expected.get(turn)]));
  });
});
