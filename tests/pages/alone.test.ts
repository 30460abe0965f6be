/*
 * Plays one practice match in a real browser on the built site, from the menu to the victory and
 * back home. The test reads only what the page shows: it finds the map by its colours on the
 * canvas, then clicks at points spread over it until the victory text appears.
 */
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { browserPath } from "../browser";
import { openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";

interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** Finds the part of the canvas that shows the map. The background around the map is grey. */
function findMap(page: Page): Promise<Rectangle> {
  return page.locator("body.in-game > canvas").evaluate((canvas) => {
    if (!(canvas instanceof HTMLCanvasElement)) throw new Error("no canvas");
    const { width, height } = canvas;
    const { data = [] } = canvas.getContext("2d")?.getImageData(0, 0, width, height) ?? {};
    const columns: number[] = [];
    const rows: number[] = [];
    // Each pixel takes four bytes. Equal red, green and blue mean grey, which is skipped; other
    // pixels mark their column and row. With a width of 100, byte 1000 belongs to pixel 250, so it
    // marks column 50 and row 2.
    for (let i = 0; i < data.length; i += 4) {
      if (data[i] === data[i + 1] && data[i] === data[i + 2]) continue;
      columns[(i / 4) % width] = rows[Math.floor(i / 4 / width)] = 1;
    }
    // The arrays have holes, so `indexOf` finds the first mark, and the length is the last marked
    // index plus one. Marks from column 30 to 69 give a left of 30 and a width of 40.
    const [left, top] = [columns, rows].map((marks) => marks.indexOf(1));
    return { left, top, width: columns.length - left, height: rows.length - top };
  });
}

/** Spreads the targets of successive attacks evenly over the map. */
function pickTarget(attack: number, { left, top, width, height }: Rectangle) {
  // The remainder stays below 1, so the point stays inside the rectangle. Attack 2 gives 1.5098
  // and 1.1396, which leaves 0.5098 and 0.1396: about 51% across and 14% down.
  return { x: left + width * ((attack * 0.7549) % 1), y: top + height * ((attack * 0.5698) % 1) };
}

describe.skipIf(!browserPath)("a player in a practice match", () => {
  let browser: Browser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });
  afterAll(() => browser?.close());

  test("wins the match and returns home", async () => {
    const { page } = await Player.open(browser, "Red Fox", await openBuiltSite());
    const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
    await press("Play");
    await page.getByRole("tab", { name: "All" }).click();
    for (const option of ["The Box", "Compact Map", "Infinite Troops"]) await press(option);
    await page.getByRole("slider", { name: "Tribes" }).press("Home");
    await press("Start Game");

    await page.getByText("Click on the map").waitFor();
    // The browser asks before it reloads, because the page could not restore this match.
    const question = page.waitForEvent("dialog").then((dialog) => dialog.dismiss());
    await page.evaluate(() => location.reload());
    await question;
    await page.mouse.click(640, 430);
    await press("Game speed");
    await press("Max");
    await page.locator("control-panel").getByRole("slider").waitFor();
    // The camera first shows the player's land. Then the test zooms out to the whole map.
    await page
      .locator("game-right-sidebar")
      .getByText(/00:0[1-9]/)
      .waitFor();
    await page.mouse.move(640, 360);
    for (let turn = 0; turn < 3; turn++) await page.mouse.wheel(0, 1800);
    let attacks = 0;
    // Each poll either sees the victory or clicks one more target. The map is measured again each
    // time, so a moved camera does no harm.
    const winOrAttack = async () => {
      if (await page.getByText("You Won!").isVisible()) return true;
      const { x, y } = pickTarget(attacks++, await findMap(page));
      await page.mouse.click(x, y);
      return false;
    };
    await expect.poll(winOrAttack, { timeout: 200_000, interval: 500 }).toBe(true);
    await press("Exit Game");
    await page.getByRole("button", { name: "Play", exact: true }).waitFor();
  });
});
