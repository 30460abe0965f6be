import { setTimeout as wait } from "node:timers/promises";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { browserPath } from "../browser";
import { HidingBrowser } from "./HidingBrowser";
import { buildSite, openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";

const offlineMs = 8000;

describe.skipIf(!browserPath)("a match among friends", () => {
  let browser: Browser;
  let hiding: HidingBrowser;
  buildSite();
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
    hiding = await HidingBrowser.open(browserPath ?? "");
  });
  afterAll(() => Promise.all([browser?.close(), hiding?.close()]));

  test("goes on for all of them, whatever happens to each", { timeout: 120_000 }, async () => {
    const host = await Player.open(browser, "Red Fox", await openBuiltSite());
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=/);
    const link = host.page.url();
    const guest = await Player.open(browser, "Blue Fox", link);
    const sleeper = await Player.at(await hiding.show(), "Grey Fox", link);
    await host.see("3 Players");
    await host.press("Compact Map");
    await host.press("Start Game");
    for (const player of [host, guest, sleeper]) await player.playUntil(10);
    for (const { page } of [host, guest]) await chooseStart(page);

    await hiding.hide();
    await host.page.context().setOffline(true);
    const welcome = guest.page.waitForEvent("console", (message) =>
      message.text().startsWith("lobby join ack clientID="),
    );
    await guest.page.reload();
    await guest.playUntil(20);
    await wait(offlineMs);
    await host.page.context().setOffline(false);
    await host.playUntil(await guest.lastTurn());

    // It takes the word of the hidden page to know which of the others is wrong.
    const isFoundOut = guest.page.evaluate(
      () =>
        new Promise((resolve) => addEventListener("game-desync-resync", resolve, { once: true })),
    );
    await playExtraTurn(guest.page, (await welcome).text().slice(-8));
    await isFoundOut;

    sleeper.page = await hiding.show();
    const turn = await host.lastTurn();
    const players = [host, guest, sleeper];
    for (const player of players) await player.playUntil(turn + 30);
    const [expected, ...others] = await Promise.all(players.map((player) => player.hashes()));
    for (const hashes of others) {
      const shared = [...hashes].filter(([turn]) => expected.has(turn));
      expect(shared.length).toBeGreaterThan(5);
      for (const [turn, hash] of shared) expect([turn, hash]).toEqual([turn, expected.get(turn)]);
    }
  });
});

/** Somewhere on the map there is land. */
async function chooseStart(page: Page): Promise<void> {
  const map = page.locator("body.in-game > canvas");
  for (const x of [300, 500, 700, 900]) await map.click({ position: { x, y: 300 } });
}

/** The simulation gets a turn that nobody else has, in which its player begins elsewhere. */
async function playExtraTurn(page: Page, clientID: string): Promise<void> {
  const [simulation] = page.workers();
  await simulation.evaluate((clientID) => {
    // Some of these are land. Once the match runs, the attack is what makes the difference.
    const spawns = Array.from({ length: 50 }, (_, i) => ({ type: "spawn", tile: 9973 * i }));
    const orders = [...spawns, { type: "attack", targetID: null, troops: 1000 }];
    const intents = orders.map((order) => ({ ...order, clientID }));
    const data = { type: "turn", turn: { turnNumber: 0, intents } };
    dispatchEvent(new MessageEvent("message", { data }));
  }, clientID);
}
