/*
 * Checks a lobby from the host's side, with several players in one browser. One test changes the
 * rules from two tabs of the same host and makes sure that the first tab does not send them again.
 * The other starts a match while the server still waits for its maps. Both record the rules that
 * the host's page sends over its WebSocket, so recording must begin before the lobby opens.
 */
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { GameConfig } from "../../src/protocol/match/gameConfig";
import { browserPath } from "../browser";
import { openBuiltServer, openBuiltSite } from "./openBuiltSite";
import { Player } from "./Player";

describe.skipIf(!browserPath)("the host of a lobby", () => {
  let browser: Browser;

  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  });

  afterAll(() => browser?.close());

  /** Returns a list that grows with each change of the rules that the page sends to the server. */
  function recordSentRules(page: Page): Partial<GameConfig>[] {
    const sent: Partial<GameConfig>[] = [];
    page.on("websocket", (socket) =>
      socket.on("framesent", ({ payload }) => {
        const text = String(payload);
        // Other messages are not parsed, so they need not be JSON.
        if (text.includes("update_game_config")) sent.push(JSON.parse(text).intent.config);
      }),
    );
    return sent;
  }

  async function openLobby({ page }: Player): Promise<string> {
    await page.evaluate(() => window.showPage?.("page-host-lobby"));
    // The page gives up a request for a map after 60 seconds. The lobby must not wait for that.
    await page.waitForURL(/\/game\/\w{8}\?lobby=&s=\w{5}$/, { timeout: 30_000 });
    return page.url();
  }

  test("can change the rules in two tabs", async () => {
    const host = await Player.open(browser, "Red Fox", await openBuiltSite());
    const sent = recordSentRules(host.page);
    const link = await openLobby(host);
    const otherTab = await Player.at(await host.page.context().newPage(), "Red Fox", link);
    await otherTab.page.locator("host-lobby-modal game-config-settings").waitFor();

    // The server sends changes in order: a tab that shows a new player also has all earlier rules.
    await host.press("Compact Map");
    const guest = await Player.open(browser, "Blue Fox", link);
    await guest.see("18 Nations");
    await host.see("2 Players");
    // The first tab has made its own change by now. From here on only the other tab changes the
    // rules, so a higher count would mean that the first tab sent back what it had received.
    const sentBefore = sent.length;
    await otherTab.press("Teams");
    await guest.see("Assigned Teams");
    await Player.open(browser, "Grey Fox", link);
    await host.see("3 Players");
    expect(sent.length).toBe(sentBefore);
  });

  test("starts a match with all nations, even if the server is still building the maps", async () => {
    let finishMaps = () => {};
    const mapsFinished = new Promise<void>((resolve) => {
      finishMaps = resolve;
    });
    const { origin } = await openBuiltServer({}, () => mapsFinished);
    const host = await Player.open(browser, "Red Fox", origin);
    const sent = recordSentRules(host.page);
    const guest = await Player.open(browser, "Blue Fox", await openLobby(host));
    await host.see("2 Players");
    await host.press("Instant Build");
    await host.press("Start Game");
    // The maps are released only after the host has pressed the start button, so the server gets
    // the whole lobby phase without them.
    finishMaps();
    await guest.playUntil(5);
    // The set keeps the distinct values. It equals this one only if at least one change was sent
    // and each of them carried "default".
    expect(new Set(sent.map(({ nations }) => nations))).toEqual(new Set(["default"]));
  });
});
