import type { Browser, Page } from "playwright-core";
import { TestClient } from "../../../src/server/testing/TestClient";
import { openPage } from "./openPage";
import type { Site } from "./Site";

const TURNS_PER_MINUTE = 600;
/** The page reports a state hash every ten turns, and a few turns are always on their way. */
const MAX_TURNS_BEHIND = 20;
const MAX_WAIT_MS = 10 * 60_000;

/**
 * Measures how long a reloaded page takes to catch up with a match on the server. The match is
 * played fast up to this minute, while the player is away.
 */
export async function measureComingBack(
  site: Site,
  browser: Browser,
  minute: number,
): Promise<string[][]> {
  const page = await openPage(browser);
  const turns = watchTurns(page);
  await page.goto(site.origin);
  await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
  await page.evaluate(() => window.showPage?.("page-host-lobby"));
  // New players see the tutorial first.
  await page.getByRole("button", { name: "Skip", exact: true }).click();
  await page.waitForURL(/\/game\/\w{8}\?lobby=/);
  const match = page.url();
  const gameID = /\/game\/(\w{8})/.exec(match)?.[1] ?? "";
  const friend = new TestClient(site.origin, "Blue Fox");
  await friend.signIn();
  await friend.join(gameID);
  await page.getByRole("button", { name: "Start Game" }).click();
  await page.locator("body.in-game > canvas").waitFor();
  await page.goto("about:blank");

  await site.restart({ turn: 1 });
  const turnsLeft = minute * TURNS_PER_MINUTE;
  await until(page, () => site.countTurns(gameID) >= turnsLeft);
  await site.restart({ gathering: 0 });

  turns.reset();
  const start = performance.now();
  await page.goto(match);
  await until(page, () => turns.shown >= Math.max(turnsLeft, turns.received - MAX_TURNS_BEHIND));
  const ms = performance.now() - start;
  await page.context().close();
  return [[`back in minute ${minute} after a reload`, `${(ms / 1000).toFixed(1)} s`]];
}

async function until(page: Page, isReached: () => boolean): Promise<void> {
  const end = performance.now() + MAX_WAIT_MS;
  while (!isReached()) {
    if (performance.now() > end)
      throw new Error("The match did not reach the expected turn in time.");
    await page.waitForTimeout(20);
  }
}

/** The latest turn that the page has received, and the latest that it has played. */
function watchTurns(page: Page) {
  const turns = {
    received: 0,
    shown: 0,
    reset() {
      turns.received = turns.shown = 0;
    },
  };
  page.on("websocket", (socket) => {
    const read = (text: string | Buffer, pattern: RegExp) =>
      Number(pattern.exec(String(text))?.[1] ?? 0);
    socket.on("framereceived", ({ payload }) => {
      turns.received = Math.max(
        turns.received,
        read(payload, /^\{"type":"(?:turn|noop_turn_range)".*?"(?:turnNumber|endTurn)":(\d+)/),
      );
    });
    socket.on("framesent", ({ payload }) => {
      turns.shown = Math.max(turns.shown, read(payload, /^\{"type":"hash","turnNumber":(\d+)/));
    });
  });
  return turns;
}
