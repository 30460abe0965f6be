import { rmSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { openTestServer } from "../../src/server/testing/openTestServer";
import { MapsOnDemand } from "../../tools/server/MapsOnDemand";
import { browserPath } from "../browser";
import { pressPlay } from "./startLocalMatch";

const root = fileURLToPath(new URL("../..", import.meta.url));
const outDir = join(root, `node_modules/.cache/lobby-test-${process.pid}`);

/** A person with a browser of their own. */
class Player {
  /** What the page has told the server of its state, by turn. */
  readonly hashes = new Map<number, number>();

  private constructor(readonly page: Page) {}

  static async open(browser: Browser, name: string, url: string): Promise<Player> {
    const context = await browser.newContext({ reducedMotion: "reduce" });
    await context.addInitScript((username) => {
      localStorage.setItem("lang", "en");
      localStorage.setItem("username", username);
    }, name);
    const player = new Player(await context.newPage());
    player.page.on("websocket", (socket) =>
      socket.on("framesent", ({ payload }) => player.noteHash(String(payload))),
    );
    await player.page.goto(url);
    await player.page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return player;
  }

  private noteHash(payload: string): void {
    if (!payload.startsWith("{")) return;
    const { type, turnNumber, hash } = JSON.parse(payload);
    if (type !== "hash") return;
    // Whoever comes back runs the same turns once more.
    expect(this.hashes.get(turnNumber) ?? hash).toBe(hash);
    this.hashes.set(turnNumber, hash);
  }

  press(name: string): Promise<void> {
    return this.page.getByRole("button", { name }).first().dispatchEvent("click");
  }

  see(text: string): Promise<void> {
    return this.page.getByText(text).first().waitFor();
  }

  async playUntil(turn: number): Promise<void> {
    await this.page.locator("body.in-game > canvas").waitFor();
    await expect
      .poll(() => Math.max(...this.hashes.keys()), { timeout: 30_000 })
      .toBeGreaterThan(turn);
  }
}

describe.skipIf(!browserPath)("the way into a match", () => {
  let browser: Browser;

  beforeAll(async () => {
    const rolldownOptions = { input: join(root, "index.html") };
    await build({
      root,
      logLevel: "error",
      build: { outDir, copyPublicDir: false, rolldownOptions },
    });
    browser = await chromium.launch({ executablePath: browserPath ?? undefined });
  }, 120_000);

  afterAll(async () => {
    await browser?.close();
    rmSync(outDir, { recursive: true, force: true });
  });

  async function openSite(): Promise<string> {
    const maps = new MapsOnDemand();
    const { origin } = await openTestServer(
      {},
      { siteFolders: [outDir, join(root, "public")] },
      { prepareMap: (directory, file) => maps.prepare(directory, file) },
    );
    return origin;
  }

  test("takes friends from a link to a lobby", { timeout: 90_000 }, async () => {
    const origin = await openSite();
    const host = await Player.open(browser, "Red Fox", origin);
    await host.page.evaluate(() => window.showPage?.("page-host-lobby"));
    await host.page.waitForURL(/\/game\/\w{8}\?lobby=&s=\w{5}$/);
    const link = host.page.url();
    const guest = await Player.open(browser, "Blue Fox", link);
    const stranger = await Player.open(browser, "Grey Fox", link);
    await host.see("3 Players");

    await host.press("Compact Map");
    await host.press("Teams");
    for (const { page } of [guest, stranger]) await page.getByText("Assigned Teams").waitFor();

    await host.press("Remove Grey Fox");
    await stranger.see("You are no longer in this match.");
    expect(new URL(stranger.page.url()).pathname).toBe("/");

    // The host comes back as the host.
    await host.page.reload();
    await guest.see("2 Players");
    await host.press("Start Game");
    for (const player of [host, guest]) await player.playUntil(20);

    await guest.page.reload();
    await guest.playUntil(Math.max(...host.hashes.keys()));
    const shared = [...guest.hashes].filter(([turn]) => host.hashes.has(turn));
    expect(shared.length).toBeGreaterThan(3);
    for (const [turn, hash] of shared) expect(host.hashes.get(turn)).toBe(hash);
  });

  test("leads into one match at a time, and out of it", { timeout: 60_000 }, async () => {
    const { page } = await Player.open(browser, "Red Fox", `${await openSite()}/`);
    const home = page.url();
    const map = page.locator("body.in-game > canvas");
    const leave = () => page.evaluate(() => void document.dispatchEvent(new Event("leave-lobby")));
    const config = { bots: 0, nations: "disabled", randomSpawn: true } as const;
    const gameStarts: string[] = [];
    page.on("console", (message) => {
      const id = /^joining lobby: gameID: (\w+)/.exec(message.text())?.[1];
      if (id) gameStarts.push(id);
    });

    await pressPlay(page, "notwant1", config);
    await leave();
    await pressPlay(page, "notwant2", config);
    await pressPlay(page, "wanted01", config);
    await map.waitFor();
    expect(gameStarts).toEqual(["wanted01"]);
    const address = page.url();
    expect(address).toContain("/game/wanted01");

    // A player who has taken part, and has land, is asked first.
    await page.locator("control-panel").getByRole("slider").waitFor();
    await map.click({ position: { x: 300, y: 300 } });
    const question = page.waitForEvent("dialog");
    await page.evaluate(() => history.back());
    await (await question).dismiss();
    await page.waitForURL(address);
    expect(await map.count()).toBe(1);

    // A link that is opened during the match leads out of it, and where it says.
    await page.evaluate(() => {
      history.pushState(null, "", "/w0/game/notthere");
      dispatchEvent(new CustomEvent("app-url-opened", { detail: { url: location.href } }));
    });
    await page.locator("#lobbyIdInput").waitFor();
    expect(await map.count()).toBe(0);
    await page.getByRole("button", { name: "Close" }).first().dispatchEvent("click");
    await page.locator("#page-play").waitFor();
    expect(page.url()).toBe(home);
  });

  test("follows a link when the page opens, and later", { timeout: 30_000 }, async () => {
    const page = await browser.newPage();
    const alerts: string[] = [];
    page.on("dialog", (dialog) => {
      alerts.push(dialog.message());
      void dialog.accept();
    });
    const site = await openSite();
    await page.addInitScript(() => localStorage.setItem("lang", "en"));
    await page.goto(`${site}/?ref=%20ABC%20&x=1#purchase-completed?status=false`);
    await page.waitForURL(`${site}/?x=1`);
    expect(await page.evaluate(() => localStorage.getItem("duskward_referral_code"))).toBe("ABC");

    await page.evaluate(() => {
      location.hash = "#purchase-completed?status=true&product=coins";
    });
    await page.waitForURL(`${site}/?x=1`);
    await page.evaluate(() => {
      location.hash = "#token-login?token-login=abc";
    });
    await page.waitForURL(`${site}/?x=1`);
    expect(alerts).toEqual([
      "purchase failed",
      "Token login is not available for self-hosted instances. Use phone OTP instead.",
    ]);
  });
});
