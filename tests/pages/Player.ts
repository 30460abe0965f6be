import type { Browser, Page } from "playwright-core";
import { expect } from "vitest";

declare global {
  /** The state hashes that the page has sent to the server, by turn number. */
  var reportedHashes: Map<number, number>;
}

/** Long enough for slow machines, where several browser tests share a few cores. */
export const MAX_WAIT_MS = 90_000;

/** A player at the page of the game, in a real browser. */
export class Player {
  private constructor(public page: Page) {}

  static async open(browser: Browser, name: string, url: string): Promise<Player> {
    const context = await browser.newContext({ reducedMotion: "reduce" });
    return Player.at(await context.newPage(), name, url);
  }

  static async at(page: Page, name: string, url: string): Promise<Player> {
    page.setDefaultTimeout(MAX_WAIT_MS);
    await page.addInitScript(preparePage, name);
    // Skips the tutorial as soon as the page offers it.
    const skipButton = page.getByRole("button", { name: "Skip", exact: true });
    skipButton.click({ timeout: 0 }).catch(() => {});
    await page.goto(url);
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return new Player(page);
  }

  press(name: string): Promise<void> {
    return this.page.getByRole("button", { name }).first().dispatchEvent("click");
  }

  see(text: string): Promise<void> {
    return this.page.getByText(text).first().waitFor();
  }

  /** The hashes since the page was last loaded. After a rejoin, a page sends all of them again. */
  async hashes(): Promise<Map<number, number>> {
    return new Map(await this.page.evaluate(() => [...reportedHashes]));
  }

  async lastTurn(): Promise<number> {
    return Math.max(...(await this.hashes()).keys());
  }

  async playUntil(turn: number): Promise<void> {
    await this.page.locator("body.in-game > canvas").waitFor();
    await expect.poll(() => this.lastTurn(), { timeout: MAX_WAIT_MS }).toBeGreaterThan(turn);
  }
}

/** Runs in the page before its own code. */
export function preparePage(username: string): void {
  localStorage.setItem("lang", "en");
  localStorage.setItem("username", username);
  globalThis.reportedHashes = new Map();
  const { send } = WebSocket.prototype;
  WebSocket.prototype.send = function (data) {
    const message = typeof data === "string" && data.startsWith("{") ? JSON.parse(data) : {};
    if (message.type === "hash") reportedHashes.set(message.turnNumber, message.hash);
    send.call(this, data);
  };
}
