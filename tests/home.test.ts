import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { publicLobbyTiers } from "../src/protocol/lobby/tiers";
import { describeInBrowser } from "./browser";

describeInBrowser("the home screen", "index.html", ({ newPage }) => {
  /** The server's clock is an hour ahead. */
  const serverTime = () => Date.now() + 3_600_000;

  async function openHome(): Promise<Page> {
    const page = await newPage();
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = { apiBase: "", gameEnv: "dev", numWorkers: 1 };
      localStorage.setItem("lang", "en");
      Object.assign(globalThis, { toasts: [], joins: [] });
      addEventListener("show-message", ({ detail }) => toasts.push(String(detail.message)));
      document.addEventListener("join-lobby", ({ detail }) => joins.push(detail));
    });
    await page.route("**/auth/**", (route) => route.fulfill({ status: 401, json: {} }));
    await page.routeWebSocket("**/w0/lobbies", (socket) => {
      const games = Object.fromEntries(publicLobbyTiers.map((tier) => [tier, [] as object[]]));
      const startsAt = serverTime() + 90_000;
      // The lobby has no `gameConfig`, since newer servers may leave out fields.
      games.public_10 = [
        { gameID: "AbCd1234", numClients: 7, startsAt, publicGameType: "public_10" },
      ];
      socket.send(JSON.stringify({ serverTime: serverTime(), games }));
    });
    await page.goto("");
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  const card = (page: Page, name: string) =>
    page.locator("[data-home-rail-card]").filter({ hasText: name });
  const toastsOf = (page: Page) => page.evaluate(() => toasts);

  it("moves a card to the middle at the first click, and joins or says why not at the second", async () => {
    const page = await openHome();
    const standard = card(page, "Standard");
    await standard.getByText(/1min [12]\ds/).waitFor();
    await standard.getByText("~70").waitFor();
    const practice = card(page, "Practice");
    expect(await practice.getAttribute("aria-current")).toBe("true");
    // A mouse that draws the cards aside must not press the one below it.
    await practice.dragTo(practice, {
      sourcePosition: { x: 150, y: 100 },
      targetPosition: { x: 110, y: 100 },
    });
    expect(await page.evaluate(() => window.currentPageId)).toBe("page-play");

    await standard.dispatchEvent("click");
    await page.locator("[aria-current=true]").filter({ hasText: "Standard" }).waitFor();
    expect(await toastsOf(page)).toEqual([]);
    await standard.click({ force: true });
    await page.waitForFunction(() => toasts.length > 0);
    expect(await toastsOf(page)).toEqual([expect.stringContaining("balance")]);
    expect(await page.evaluate(() => joins)).toEqual([]);

    await card(page, "Clans").dispatchEvent("click");
    await page.locator("[aria-current=true]").filter({ hasText: "Clans" }).waitFor();
    expect(await page.getByRole("button", { name: "Play", exact: true }).isDisabled()).toBe(true);
    await page.close();
  });

  it("plays the card that was clicked last, even while the cards still move", async () => {
    const page = await openHome();
    await page.emulateMedia({ reducedMotion: "no-preference" });
    const standard = card(page, "Standard");
    await standard.getByText("~70").waitFor();
    await standard.evaluate(async (button: HTMLElement) => {
      const begin = new Promise((resolve) =>
        addEventListener("scroll", resolve, { capture: true, once: true }),
      );
      button.click();
      await begin;
      document.querySelector<HTMLElement>(".home-play")?.click();
      window.showPage?.("page-settings");
    });
    await page.waitForFunction(() => toasts.length > 0);
    expect(await toastsOf(page)).toEqual([expect.stringContaining("balance")]);

    // Back on the home screen, the same card is chosen, so that the player pays for no other match.
    await page.evaluate(() => window.showPage?.("page-play"));
    await page.waitForTimeout(300);
    expect(await standard.getAttribute("aria-current")).toBe("true");
    await page.close();
  });

  it("starts a practice match with the player's own rules", async () => {
    const page = await openHome();
    await page.getByRole("button", { name: "Play", exact: true }).click();
    const solo = page.locator("single-player-modal");
    const press = (name: string | RegExp) => solo.getByRole("button", { name }).click();
    const start = () => press("Start Game");

    // The compact map has room for a quarter of the nations.
    const nations = solo.locator("fluent-slider").nth(1);
    await nations.getByText("(map default)").waitFor();
    const count = Number.parseInt((await nations.locator("button").textContent()) ?? "", 10);
    await press("Compact Map");
    await nations.getByText(String(Math.floor(count / 4)), { exact: true }).waitFor();

    await nations.locator("button").click();
    await nations.locator("input:focus").waitFor();
    await page.keyboard.insertText("۱۰۰۰");
    await page.keyboard.press("Enter");
    await nations.getByText("400", { exact: true }).waitFor();

    await press("Game Length (minutes)");
    const minutes = solo.locator("#end-timer-value");
    expect(await minutes.inputValue()).toBe("30");
    await minutes.fill("150");
    const warning = page.waitForEvent("dialog").then((dialog) => dialog.accept());
    await start();
    await warning;
    await minutes.fill("45");

    await press("Starting Gold (millions)");
    await solo.locator("#starting-gold-value").fill("2.5");
    await press("MIRV");
    await start();
    await page.waitForFunction(() => joins.length === 1);
    const [{ source, gameID, gameStartInfo }] = await page.evaluate(() => joins);
    expect(source).toBe("singleplayer");
    expect(gameStartInfo).toMatchObject({
      gameID,
      players: [{ username: expect.stringMatching(/^Anon\d{3}$/) }],
      config: {
        gameMapSize: "Compact",
        bots: 100,
        nations: 400,
        maxTimerValue: 45,
        startingGold: 2_500_000,
        disabledUnits: ["MIRV"],
      },
    });
    await page.close();
  });
});

declare global {
  var toasts: string[];
  var joins: import("../src/client/session/JoinLobbyDetail").JoinLobbyDetail[];
}
