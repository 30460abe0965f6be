/*
 * Drives the menu bar and the settings as a player without an account, whose requests to `/auth/`
 * get the status 401. `open` prepares a new tab before it loads the page, since the configuration
 * and the language must exist when the page's first script runs. The tests then raise events or
 * click, and check what the page shows and, for the settings, what it has written to
 * `localStorage`.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the menus and the settings", "index.html", ({ newPage }) => {
  async function open(): Promise<Page> {
    const page = await newPage({ width: 1366, height: 768 });
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = {
        apiBase: "",
        gameEnv: "dev",
        numWorkers: 1,
        authMode: "self-host",
        parityCapabilities: { events: true },
      };
      localStorage.setItem("lang", "en");
    });
    // A route of the page goes before the one that `newPage` sets on the context, so these
    // requests never reach the lookup of files.
    await page.route("**/auth/**", (route) => route.fulfill({ status: 401, json: {} }));
    await page.goto("");
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  /** Dispatches an event, and returns the titles of all menu items that then have a dot. */
  const dotsAfter = (page: Page, name: string, detail?: object) =>
    page.evaluate(
      async ([type, data]) => {
        const menu = document.querySelector("desktop-nav-bar")!;
        document.dispatchEvent(new CustomEvent(type, { detail: data }));
        // The menu does not draw at once, so the dots are current only after this promise.
        await menu.updateComplete;
        return [...menu.querySelectorAll<HTMLElement>("button:has(.nav-dot)")].map(
          (item) => item.title,
        );
      },
      [name, detail] as const,
    );

  it("offer only the pages that the server supports, and mark new content with a dot", async () => {
    const page = await open();
    const menu = page.locator("desktop-nav-bar");
    const dots = (label: string) => menu.getByTitle(label, { exact: true }).locator(".nav-dot");
    expect(await menu.getByTitle("Leaderboard").count()).toBe(0);

    expect(await dotsAfter(page, "events-nav-attention", { active: true })).toContain("Events");
    expect(await dotsAfter(page, "duel-inbox-badge", { count: 2 })).toContain("Account");
    // An event without a detail counts as none: the dot that the count 2 has set goes away.
    expect(await dotsAfter(page, "duel-inbox-badge")).not.toContain("Account");

    // The store is new to this player. Its dot hides the dot of the help, which is also new.
    await dots("Store").waitFor();
    expect(await dots("Help").count()).toBe(0);
    await menu.getByTitle("Store").click();
    await dots("Help").waitFor();
    await menu.getByTitle("Settings").click();
    expect(await menu.locator("[aria-current]").getAttribute("title")).toBe("Settings");
    expect(await dots("Store").count()).toBe(0);

    await dotsAfter(page, "network-recovery-failed");
    await menu.getByTitle("Balance not loaded").getByText("—").waitFor();
    await page.close();
  });

  it("bind a key to one action only", async () => {
    const page = await open();
    await page.getByRole("button", { name: "Settings" }).click();
    await page.getByRole("tab", { name: "Keybinds" }).click();
    const row = (label: string) => page.locator("setting-keybind").filter({ hasText: label });
    const city = row("Build City").getByRole("button", { name: "Press a key" });
    const bindCity = async () => {
      await city.click();
      await page.keyboard.press("t");
    };
    const saved = () => page.evaluate(() => JSON.parse(localStorage["settings.keybinds"] ?? "{}"));

    await bindCity();
    await page.getByText("The key T is already bound").waitFor();
    // The key T still belongs to "Decrease Attack Ratio", so the button keeps its "1" and nothing
    // is stored.
    expect((await city.textContent())?.trim()).toBe("1");
    expect(await saved()).toEqual({});

    await row("Decrease Attack Ratio").getByRole("button", { name: "Unbind" }).click();
    await bindCity();
    expect((await city.textContent())?.trim()).toBe("T");
    // Only the changed actions are stored. An unbound one is kept with the value "Null" rather
    // than left out.
    expect(await saved()).toEqual({
      attackRatioDown: { value: "Null", key: "" },
      buildCity: { value: "KeyT", key: "t" },
    });
    await page.close();
  });

  it("store the chosen values, also for a switch that shows the opposite of its setting", async () => {
    const page = await open();
    await page.getByRole("button", { name: "Settings" }).click();
    await page.getByRole("switch", { name: "Hidden Lobby IDs" }).click();
    await page.getByRole("slider", { name: "Attack Ratio" }).fill("35");
    expect(await page.getByRole("switch", { checked: true }).count()).toBe(8);
    // The switch is on when lobby IDs are hidden, but the setting holds their visibility, so
    // turning it on stores "false". The slider counts in percent: 35 becomes 0.35.
    expect(
      await page.evaluate(() => [
        localStorage["settings.lobbyIdVisibility"],
        localStorage["settings.attackRatio"],
      ]),
    ).toEqual(["false", "0.35"]);
    await page.close();
  });
});
