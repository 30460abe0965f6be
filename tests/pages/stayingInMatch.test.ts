/*
 * Keeps three players in one match while their connections and pages fail in different ways, and
 * then compares their state hashes turn by turn. The host loses the connection in the lobby, later
 * reloads the page and gets a wrong state; the traveller goes offline; the sleeper's tab is
 * hidden. Host and traveller reach the server through a BreakableConnection of their own, so that
 * one can be cut off without the other. After each disturbance a player must catch up with a turn
 * that another one has already reached.
 */
import { setTimeout as wait } from "node:timers/promises";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { GameMapSize } from "../../src/protocol/vocabulary";
import { browserPath } from "../browser";
import { BreakableConnection } from "./BreakableConnection";
import { HidingBrowser } from "./HidingBrowser";
import { openBuiltServer } from "./openBuiltSite";
import { Player } from "./Player";

const offlineMs = 8000;

describe.skipIf(!browserPath)("a match among friends", () => {
  let browser: Browser;
  let hiding: HidingBrowser;
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
    hiding = await HidingBrowser.open(browserPath ?? "");
  });
  afterAll(() => Promise.all([browser?.close(), hiding?.close()]));

  test("goes on for all players despite lost connections, reloads, hidden tabs and wrong states", async () => {
    const { origin, backend } = await openBuiltServer();
    const travellerConnection = await BreakableConnection.to(origin);
    const hostConnection = await BreakableConnection.to(origin);
    const host = await Player.open(browser, "Red Fox", hostConnection.origin);
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=/);
    // The host's link contains the origin of the host's own connection. It is changed to the
    // server's origin for the sleeper, and to the traveller's connection below.
    const link = host.page.url().replace(hostConnection.origin, origin);
    const traveller = await Player.open(
      browser,
      "Blue Fox",
      link.replace(origin, travellerConnection.origin),
    );
    const sleeper = await Player.at(await hiding.show(), "Grey Fox", link);
    const players = [host, traveller, sleeper];
    await host.see("3 Players");
    // The host presses both buttons while cut off. The check of the map size below shows that the
    // choice still reaches the server after the connection is restored.
    hostConnection.interrupt();
    await host.press("Compact Map");
    await host.press("Start Game");
    hostConnection.restore();
    for (const player of players) await player.playUntil(10);
    const [match] = [...backend.matches].filter(({ play }) => play);
    expect(match.play?.startInfo.config.gameMapSize).toBe(GameMapSize.Compact);
    for (const { page } of [host, traveller]) await chooseStart(page);

    await hiding.hide();
    travellerConnection.interrupt();
    await traveller.see("Reconnecting");
    await traveller.page.context().setOffline(true);
    // The listener must exist before the reload, because the message can appear while the page is
    // loading.
    const joinMessage = host.page.waitForEvent("console", (message) =>
      message.text().startsWith("lobby join ack clientID="),
    );
    await host.page.reload();
    await host.playUntil(await traveller.lastTurn());

    // Not awaited here: the page has to listen before the attack below causes the event. The
    // timeout lets other listeners show their message before the text is read.
    const resync = host.page.evaluate(
      () =>
        new Promise<string>((found) =>
          addEventListener("game-desync-resync", () =>
            setTimeout(() => found(document.body.textContent)),
          ),
        ),
    );
    // The console message ends with the client ID, which has 8 characters.
    await attackOnThisPageOnly(host.page, (await joinMessage).text().slice(-8));
    await wait(offlineMs);
    travellerConnection.restore();
    await traveller.page.context().setOffline(false);
    await traveller.playUntil(await host.lastTurn());
    expect(await resync).toContain("Out of sync. Rejoining the match…");

    // show returns the page to use from now on. The list of players holds the same sleeper object,
    // so the loop below uses the new page too.
    sleeper.page = await hiding.show();
    const end = (await traveller.lastTurn()) + 30;
    for (const player of players) await player.playUntil(end);
    const [expected, ...others] = await Promise.all(players.map((player) => player.hashes()));
    for (const hashes of others) {
      // The players need not have hashes for the same turns, so only shared turns are compared.
      // The minimum keeps a tiny overlap from passing: with an end at turn 400, more than 40 turns
      // must be shared.
      const shared = [...hashes].filter(([turn]) => expected.has(turn));
      expect(shared).toEqual(shared.map(([turn]) => [turn, expected.get(turn)]));
      expect(shared.length).toBeGreaterThan(end / 10);
    }
  });
});

/** Clicks on several places, because some of them are sea. */
async function chooseStart(page: Page): Promise<void> {
  const map = page.locator("body.in-game > canvas");
  for (const x of [300, 500, 700, 900]) await map.click({ position: { x, y: 300 } });
}

/**
 * Sends an attack only to the simulation of this page, so that its state differs from that of
 * the other players. The attack begins after the spawn phase.
 */
async function attackOnThisPageOnly(page: Page, clientID: string): Promise<void> {
  const [simulation] = page.workers();
  // This runs inside the worker, whose own listeners get the event as if the page had posted a
  // turn. The server and the other players don't receive it.
  await simulation.evaluate((clientID) => {
    const attack = { type: "attack", targetID: null, troops: 1000, clientID };
    const data = { type: "turn", turn: { turnNumber: 0, intents: [attack] } };
    dispatchEvent(new MessageEvent("message", { data }));
  }, clientID);
}
