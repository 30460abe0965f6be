/*
 * Lets one player buy a pattern and a flag, and checks in a second player's browser that both
 * appear in a match. Each step needs the one before: signing in, adding coins, buying, hosting a
 * lobby, and joining it through its address. The flag can be found as an image in the page, but
 * the pattern is drawn on the map, so the test counts pixels of the palette's colour in
 * screenshots instead.
 */
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import cosmetics from "../../public/cosmetics/cosmetics.json";
import { Color } from "../../src/client/session/colors/Color";
import { browserPath } from "../browser";
import { openBuiltServer } from "./openBuiltSite";
import { Player } from "./Player";

/** The place on the screen where the first player starts, and where the second one points. */
const place = { x: 300, y: 200 };

/**
 * The optional call does nothing while the page has no showPage function, so the page must have
 * loaded first.
 */
const showPage = (page: Page, id: string) => page.evaluate((name) => window.showPage?.(name), id);

/** The number of pixels of the page that have exactly this colour. */
async function countPixels(page: Page, { r, g, b }: Color): Promise<number> {
  // Arguments for the page are serialised, so the picture travels as text and is decoded again in
  // the browser.
  const picture = (await page.screenshot()).toString("base64");
  return page.evaluate(
    async ({ url, color }) => {
      const bitmap = await createImageBitmap(await (await fetch(url)).blob());
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
      const context = canvas.getContext("2d");
      context?.drawImage(bitmap, 0, 0);
      const { data } = context?.getImageData(0, 0, bitmap.width, bitmap.height) ?? { data: [] };
      let count = 0;
      // Each pixel takes four bytes: red, green, blue and alpha. The third pixel starts at index
      // 8, and its alpha at index 11 is not compared.
      for (let i = 0; i < data.length; i += 4) {
        if (color.every((part, channel) => data[i + channel] === part)) count++;
      }
      return count;
    },
    { url: `data:image/png;base64,${picture}`, color: [r, g, b] },
  );
}

describe.skipIf(!browserPath)("a bought skin and flag", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test("are shown to other players", async () => {
    const server = await openBuiltServer();
    const fox = await Player.open(browser, "Guest Fox", server.origin);
    const { page } = fox;

    await showPage(page, "page-account");
    await page.getByPlaceholder("Mobile number").fill("0912 000 0001");
    await page.getByRole("checkbox").check();
    await fox.press("Send code");
    // The code may arrive some time after the button is pressed, so the test must not read it at
    // once.
    await expect.poll(server.lastCode).not.toBe("");
    await page.getByPlaceholder("000000").fill(server.lastCode());
    await fox.press("Verify");
    await page.locator("#account-username-input input").last().fill("Red Fox");
    await fox.press("Save name");
    await fox.see("Display name saved.");

    await showPage(page, "page-add-balance");
    await page.getByRole("button", { name: "15000 coins" }).click();
    await page.getByRole("button", { name: "Pay" }).click();
    await fox.see("Payment received.");

    await showPage(page, "page-item-store");
    const skin = page.locator("pattern-button", { hasText: /Hex Grid\s*Ocean/ });
    await skin.getByRole("button", { name: /Buy/ }).click();
    await fox.see("Hex Grid (Ocean) is yours now!");
    // After the purchase, the button of the same pattern is pressed again, this time without
    // relying on its label. The page then changes to page-play, which the next step waits for.
    await skin.getByRole("button").click();
    await page.waitForFunction(() => window.currentPageId === "page-play");
    await page.evaluate(() => document.dispatchEvent(new Event("flag-input-click")));
    const flag = page.locator(".flag-tile", { hasText: "New York" });
    await flag.getByRole("button", { name: "Buy with coins" }).click();
    await fox.see("Your new flag is set.");

    await showPage(page, "page-host-lobby");
    // The second player joins through this address, so it must not be read before the lobby has
    // changed it.
    await page.waitForURL(/\/game\//);
    const owl = await Player.open(browser, "Grey Owl", page.url());
    await fox.see("2 Players");
    await fox.press("Start Game");
    for (const player of [fox, owl]) await player.playUntil(5);
    const flagOfFox = owl.page.locator('player-info-overlay img[src$="/New_York.svg"]');
    let offset = 0;
    // Repeats the click and the mouse move until the flag shows up. The offset alternates, so the
    // second player's mouse goes to x 301, 300, 301 and so on, and really moves in every round.
    await vi.waitFor(
      async () => {
        await page.mouse.click(place.x, place.y);
        // The page looks for a player under the mouse only when the mouse moves.
        offset = 1 - offset;
        await owl.page.mouse.move(place.x + offset, place.y);
        await flagOfFox.waitFor({ timeout: 1000 });
      },
      { timeout: 25_000 },
    );
    expect(await owl.page.locator("player-info-overlay").innerText()).toContain("Red Fox");
    for (let step = 0; step < 8; step++) await owl.page.mouse.wheel(0, -200);
    const border = Color.parse(cosmetics.colorPalettes.ocean.secondaryColor);
    // Stops here with a clear message instead of failing later, when the missing colour is taken
    // apart.
    if (!border) throw new Error("The palette has no such colour.");
    // The map may still be redrawing, so new screenshots are taken until one passes. The threshold
    // keeps a few stray pixels of the same colour from counting as the pattern.
    await expect
      .poll(() => countPixels(owl.page, border), { timeout: 20_000 })
      .toBeGreaterThan(500);
  });
});
