import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { browserPath } from "../browser";
import { openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";

/** From so far away as one can look, the map is a small square in the middle. These are all over it. */
const steps = [0, 1, 2, 3, 4, 5].map((step) => 19 * step);
const targets = steps.flatMap((x) => steps.map((y) => ({ x: 592 + x, y: 301 + y })));

describe.skipIf(!browserPath)("a player alone", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test("comes from the link to a won match, and home", async () => {
    const { page } = await Player.open(browser, "Red Fox", await openBuiltSite());
    const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
    await press("Play");
    await page.getByRole("tab", { name: "All" }).click();
    for (const option of ["The Box", "Compact Map", "Infinite Troops"]) await press(option);
    await page.getByRole("slider", { name: "Tribes" }).press("Home");
    await press("Start Game");

    await page.getByText("Click inside the highlighted area").waitFor();
    await page.mouse.click(640, 430);
    await press("Game speed");
    await press("Max");
    await page.locator("control-panel").getByRole("slider").waitFor();
    // It begins with a look at one's own land, and goes on over the whole map.
    await page
      .locator("game-right-sidebar")
      .getByText(/00:0[1-9]/)
      .waitFor();
    const lookAtAll = async () => {
      await page.mouse.move(640, 360);
      await page.mouse.wheel(0, 1800);
    };
    let attacks = 0;
    const winOrAttack = async () => {
      if (await page.getByText("You Won!").isVisible()) return true;
      // The first look may still be on its way.
      if (attacks % 10 === 0) await lookAtAll();
      // In an order that leaps over the map.
      const { x, y } = targets[(attacks++ * 7) % targets.length];
      await page.mouse.click(x, y);
      return false;
    };
    await expect.poll(winOrAttack, { timeout: 200_000, interval: 500 }).toBe(true);
    await press("Exit Game");
    await page.getByRole("button", { name: "Play", exact: true }).waitFor();
  });
});
