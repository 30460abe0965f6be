/*
 * Raises two errors in a row on a small test page and checks the one window that appears: its
 * text, the copy in the clipboard and the calls of `onClose`. Another error, with a different
 * code, comes after the window is closed and checks the advice at the end of its text.
 */
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the error modal", "tests/pages/errors.html", ({ openPage }) => {
  it("shows the first error as text to copy, until the player closes it", async () => {
    const page = await openPage("", { width: 390, height: 844 });
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await page.waitForFunction(() => globalThis.errors);
    // A handle refers to the live array in the page, so each `jsonValue` below reads the games
    // closed up to then. `evaluate` would return a copy from this moment.
    const closed = await page.evaluateHandle(() => {
      const games: string[] = [];
      const fail = (gameID: string, message: string) =>
        globalThis.errors.showGameStartError({
          code: "worker_init_failed",
          message,
          stack: "Error: <b>no</b>\n    at worker.js:1",
          gameID,
          clientID: null,
          onClose: () => games.push(gameID),
        });
      fail("fR7kQ2zA", "Failed to initialize game worker");
      fail("bN3mX8qL", "Too late");
      return games;
    });
    // The markup in the stack must reach the player as plain characters. If it were parsed as
    // HTML, `textContent` would lose the tags and differ from this text.
    const report = [
      "Connection error!",
      "game id: fR7kQ2zA",
      "client id: none",
      "Error: [worker_init_failed] Failed to initialize game worker",
      "Message: Error: <b>no</b>\n    at worker.js:1",
    ].join("\n");
    const modal = page.locator("#error-modal");
    expect(await modal.locator("pre").textContent()).toBe(report);
    expect(await modal.getByRole("button").allTextContents()).toHaveLength(3);
    expect(await page.evaluate(() => document.body.className)).toBe("");

    await modal.getByText("Copy to clipboard").click();
    await modal.getByText("Copied!").waitFor();
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(report);

    // The second error is never shown, so it counts as closed at once.
    expect(await closed.jsonValue()).toEqual(["bN3mX8qL"]);
    await modal.getByRole("button", { name: "Close" }).click();
    expect(await closed.jsonValue()).toEqual(["bN3mX8qL", "fR7kQ2zA"]);
    expect(await modal.count()).toBe(0);

    await page.evaluate(() =>
      globalThis.errors.showGameStartError({
        code: "map_load_failed",
        message: "Failed to load map",
        stack: "Error: no\n    at map.js:1",
        gameID: "fR7kQ2zA",
        clientID: null,
        onClose: () => {},
      }),
    );
    expect(await modal.locator("pre").textContent()).toMatch(/connection and try again\.$/);
    await page.close();
  });
});
