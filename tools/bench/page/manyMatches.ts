/*
 * Plays matches one after the other in the same page and compares the memory after the first with
 * that after the last. What matches leave behind adds up and shows as the difference.
 */
import type { Browser } from "playwright-core";
import { type Memory, measureMemory } from "./memory";
import { openPage } from "./openPage";
import { leaveMatch, playFastTo, startMatch } from "./playMatch";
import type { Site } from "./Site";

/**
 * The label of the last row says "ten", so it must change together with this number.
 */
const MATCHES = 10;
/** All players have land by then. */
const MINUTES = 0.2;

/** Measures the memory of one page, which is not reloaded between matches. */
export async function measureMatches(site: Site, browser: Browser): Promise<string[][]> {
  const page = await openPage(browser, { draws: true });
  await page.goto(site.origin);
  await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
  const memory: Memory[] = [];
  while (memory.length < MATCHES) {
    await startMatch(page);
    await playFastTo(page, MINUTES);
    // The match is left before the memory is measured, so that a running match doesn't count.
    await leaveMatch(page);
    memory.push(await measureMemory(page));
  }
  return [
    ["memory after one match", describeMemory(memory[0])],
    ["memory after ten matches", describeMemory(memory[MATCHES - 1])],
  ];
}

function describeMemory({ needed, process }: Memory): string {
  const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(0)} MB`;
  return `${megabytes(needed)} needed, ${megabytes(process)} held by the process`;
}
