import type { Browser, Page } from "playwright-core";
import { openPage } from "./openPage";
import { hurryTo, startMatch } from "./playMatch";
import type { Site } from "./Site";
import { describeTask, watchThread } from "./threadTimes";

/** The panels and the map catch up with what was hurried through. */
const CALM_MS = 3000;
/** Where no panel stands. */
const grip = { x: 683, y: 250 };
const STEP_MS = 16;

/** Costs of the page's own thread, 95 of 100 times at most. */
export async function measureMatch(
  site: Site,
  browser: Browser,
  minute: number,
  seconds: number,
): Promise<string[][]> {
  const page = await openPage(browser);
  await page.goto(site.origin);
  await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
  await startMatch(page);
  await hurryTo(page, minute);
  await page.waitForTimeout(CALM_MS);
  const still = await watchThread(page, () => page.waitForTimeout(seconds * 1000));
  const moving = await watchThread(page, () => dragMap(page, seconds * 1000));
  const tasks = [still.longestTask, moving.longestTask].sort((a, b) => b.ms - a.ms);
  const ms = (value: number) => `${value.toFixed(1)} ms`;
  return [
    [`script of a frame in minute ${minute}`, ms(still.frame.p95)],
    ["  while the camera moves", ms(moving.frame.p95)],
    ["script of a tick", ms(still.tick.p95)],
    ["  while the camera moves", ms(moving.tick.p95)],
    ["longest task then", describeTask(tasks[0])],
  ];
}

/** There and back again, so that the same land is seen throughout. */
async function dragMap(page: Page, ms: number): Promise<void> {
  const { mouse } = page;
  await mouse.move(grip.x, grip.y);
  await mouse.down();
  const start = performance.now();
  for (let elapsed = 0; elapsed < ms; elapsed = performance.now() - start) {
    const way = 100 * Math.sin(elapsed / 300);
    await mouse.move(grip.x + way, grip.y + way / 2);
    await page.waitForTimeout(STEP_MS);
  }
  await mouse.up();
}
