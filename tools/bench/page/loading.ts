/*
 * Measures how fast the home screen can be used, how much is loaded, and the longest task at the
 * start of a match. The home screen is loaded several times and the shortest time counts. Only the
 * last page is also watched for traffic and goes on into a match.
 */
import type { Browser, Page } from "playwright-core";
import { sum } from "../../figures";
import { openPage } from "./openPage";
import { startMatch } from "./playMatch";
import type { Site } from "./Site";
import { describeTask, watchThread } from "./threadTimes";
import { type Traffic, watchTraffic } from "./traffic";

const RUNS = 3;
/** A match's panels and first bots appear after its first picture. */
const START_MS = 3000;
/**
 * Players take this long to begin a match. Their first click also makes the page load its sounds.
 */
const CHOICE_MS = 2000;

export async function measureLoading(site: Site, browser: Browser): Promise<string[][]> {
  const times: number[] = [];
  // Starts at 1 because the last run follows below: with `RUNS` at 3, two pages are loaded here.
  for (let run = 1; run < RUNS; run++) {
    const page = await openPage(browser);
    times.push(await loadHomeScreen(page, site));
    await page.context().close();
  }
  const page = await openPage(browser);
  // Must come before the page is loaded, or its first requests would be missed.
  const takeTraffic = await watchTraffic(page);
  times.push(await loadHomeScreen(page, site));
  const home = takeTraffic();
  await page.mouse.click(0, 0);
  await page.waitForTimeout(CHOICE_MS);
  let match: Traffic = {};
  const { longestTask } = await watchThread(page, async () => {
    await startMatch(page);
    // Taken before the wait, so that the traffic ends with the start of the match, while the
    // thread is watched for `START_MS` longer.
    match = takeTraffic();
    await page.waitForTimeout(START_MS);
  });
  return [
    [
      "until the page can be used, nothing in the cache",
      `${(Math.min(...times) / 1000).toFixed(2)} s`,
    ],
    ["loaded until then", describeTraffic(home)],
    ["loaded from there into a match", describeTraffic(match)],
    ["longest task at the start of a match", describeTask(longestTask)],
  ];
}

/** Milliseconds until a player can press "Play". */
async function loadHomeScreen(page: Page, site: Site): Promise<number> {
  // `commit` lets `goto` return as soon as the response arrives. The trial click then waits until
  // the button could be clicked, but doesn't click it.
  const start = performance.now();
  await page.goto(site.origin, { waitUntil: "commit" });
  await page.getByText("Play", { exact: true }).click({ trial: true });
  return performance.now() - start;
}

function describeTraffic(traffic: Traffic): string {
  const kilobytes = (bytes: number) => (bytes / 1000).toFixed(0);
  const kinds = Object.entries(traffic).sort(([, a], [, b]) => b - a);
  // Names only the four largest kinds, while the total includes all of them.
  const largest = kinds.slice(0, 4).map(([kind, bytes]) => `${kind} ${kilobytes(bytes)}`);
  return `${kilobytes(sum(Object.values(traffic)))} kB (${largest.join(", ")})`;
}
