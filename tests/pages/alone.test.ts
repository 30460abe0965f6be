import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { browserPath } from "../browser";
import { openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";

describe.skipIf(!browserPath)("a player alone", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test("comes from the link to a won match, and home", { timeout: 120_000 }, async () => {
    const { page } = await Player.open(browser, "Red Fox", await openBuiltSite());
    const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
    await press("Play");
    await page.getByRole("tab", { name: "All" }).click();
    await press("The Box");
    for (const option of ["Compact Map", "Infinite Troops"]) await press(option);
    await page.getByRole("slider", { name: "Tribes" }).press("Home");
    await press("Start Game");
    await page.locator("body.in-game > canvas").waitFor();
    await page.mouse.click(640, 300);
    await page.locator("game-right-sidebar button").first().click();
    await page.screenshot({ path: `/tmp/stories/b0.png` });
    await page.getByRole("button", { name: "Max" }).click();
    await page.locator("control-panel").getByRole("slider").press("End");
    for (let i = 0; i < 12; i++) { for (const y of [150, 300, 450]) for (const x of [450, 550,  650, 750, 850]) await page.mouse.click(x, y); await page.screenshot({ path: `/tmp/stories/b${i}.png` }); if (await page.getByText("You Won").isVisible()) break; }
  });
});
