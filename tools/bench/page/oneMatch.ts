import type { Browser, Page } from "playwright-core";
import { openPage } from "./openPage";
import { playFastTo, startMatch } from "./playMatch";
import type { Site } from "./Site";
import { describeTask, watchThread } from "./threadTimes";

/** After a fast replay, the panels and the map take this long to catch up. */
const SETTLING_MS = 3000;
/** A point on the map that no panel covers. */
const dragStart = { x: 683, y: 250 };
const STEP_MS = 16;

/** Measures the page's main thread. The times are 95th percentiles. */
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
  await playFastTo(page, minute);
  await page.waitForTimeout(SETTLING_MS);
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

/** Moves back and forth, so that the same land is always visible. */
async function dragMap(page: Page, ms: number): Promise<void> {
  const { mouse } = page;
  await mouse.move(dragStart.x, dragStart.y);
  await mouse.down();
  const start = performance.now();
  for (let elapsed = 0; elapsed < ms; elapsed = performance.now() - start) {
    const distance = 100 * Math.sin(elapsed / 300);
    await mouse.move(dragStart.x + distance, dragStart.y + distance / 2);
    await page.waitForTimeout(STEP_MS);
  }
  await mouse.up();
}
