/*
 * Plays the tutorial in a real browser: its offer to a new player, its start and steps, and the
 * ways to leave it. Each test opens its own page with `openHome` and closes it at the end. `join`
 * provokes the offer, and `startTutorial` accepts it and waits for step 1. Where another match has
 * to take over, the tests request one with `emptyMatch`, and its message about choosing a start
 * proves that it runs before they check that the tutorial is gone.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import type { GameView } from "../src/client/session/view/GameView";
import { GameMapType } from "../src/protocol/maps";
import { GameMapSize, UnitType } from "../src/protocol/vocabulary";
import { localMaps } from "../tools/match/localMaps";
import { describeInBrowser } from "./browser";
import { requestLocalMatch } from "./pages/startLocalMatch";

declare global {
  /** The centre of the ring that the tutorial draws on the map, in pixels of the screen. */
  var markedPlace: DOMPoint | undefined;
}

/** An empty match on the tutorial's map, which the page has already loaded. */
const emptyMatch = {
  gameMap: GameMapType.Britannia,
  gameMapSize: GameMapSize.Compact,
  bots: 0,
  nations: "disabled",
} as const;

/** Runs in the page. Completes all steps after the choice of the start, except the last one. */
function reachLastStep(buildings: readonly [UnitType.City, UnitType.Port]): void {
  // Playwright sends this function to the page as text, so it cannot use the imports of this
  // module. That is why the unit types arrive as an argument. Without an overlay, the optional
  // calls do nothing, and the test fails later, when it waits for the text of the last step.
  const controller = document.querySelector("tutorial-overlay")?.controller;
  // This player answers each question about units with a list of one, whatever type is asked for.
  const me = { hasSpawned: () => true, units: () => [{}] };
  const game = { myPlayer: () => me } as unknown as GameView;
  for (const type of ["pan", "zoom", "attack_ratio", "attack"] as const) {
    controller?.observe({ type });
  }
  for (const unit of buildings) {
    // A building takes two calls in this order: first the player's action, then a look at the
    // game, where the fake player already owns a unit.
    controller?.observe({ type: "build", unit });
    controller?.confirmFromGameView(game);
  }
  controller?.observe({ type: "boat" });
}

describeInBrowser("the tutorial", "index.html", ({ newPage }) => {
  /** Opens the home screen for a new player. */
  async function openHome(size?: { width: number; height: number }): Promise<Page> {
    await localMaps(GameMapType.Britannia);
    const page = await newPage(size);
    // An init script runs before the page's own scripts, and again after a reload, so the
    // configuration and the language are set whenever the app starts.
    await page.addInitScript(() => {
      globalThis.__RUNTIME_AUTH_CONFIG__ = {
        apiBase: "",
        gameEnv: "dev",
        numWorkers: 1,
        tutorialOnboardingEnabled: true,
      };
      localStorage.setItem("lang", "en");
    });
    await page.goto("");
    // `goto` waits for the page to load, not for the app to finish its own start.
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);
    return page;
  }

  const prompt = (page: Page) => page.getByRole("dialog", { name: "Learn the basics first" });
  const coach = (page: Page) => page.getByRole("region", { name: "Tutorial" });
  // Without `exact`, a name would also match longer button names that contain it.
  const press = (page: Page, name: string) =>
    page.getByRole("button", { name, exact: true }).click();

  /** Joins a match with other players. The page then offers the tutorial to a new player. */
  async function join(page: Page): Promise<void> {
    await page.evaluate(() => {
      const detail = { gameID: "AbCd1234", source: "private" };
      document.dispatchEvent(new CustomEvent("join-lobby", { detail }));
    });
  }

  async function startTutorial(page: Page): Promise<void> {
    await join(page);
    await press(page, "Start tutorial");
    await page.locator("body.in-game > canvas").waitFor();
    await coach(page).getByText("Step 1 of 7").waitFor();
  }

  it("is offered until the player finishes or skips it, and can be restarted", async () => {
    const page = await openHome();
    await startTutorial(page);
    // Back asks before it ends the tutorial, also after a refusal.
    for (let press = 0; press < 2; press++) {
      // The wait must begin before going back, or the dialog could be missed. Playwright leaves a
      // dialog open for whoever listens, so it has to be dismissed here for the page to go on.
      const question = page.waitForEvent("dialog").then((dialog) => dialog.dismiss());
      // The current history entry must carry a state before the test goes back. In the second
      // round, this waits until the refusal has led back to such an entry.
      await page.waitForFunction(() => history.state !== null);
      await page.evaluate(() => history.back());
      await question;
    }
    // When the map is loaded, the camera shows the place where the player should start.
    const begin = async () => {
      await page.mouse.click(720, 450);
      // `isVisible` answers at once instead of waiting. The poll below therefore clicks again
      // every 500 ms until step 2 shows, for up to 40 seconds.
      return coach(page).getByText("Step 2 of 7").isVisible();
    };
    await expect.poll(begin, { timeout: 40_000, interval: 500 }).toBe(true);
    // The coach must not grow with the hint, or the buttons of a phone would move under the thumb.
    const sizeBefore = await coach(page).boundingBox();
    await press(page, "Hint");
    await coach(page).getByText("Hold the left mouse button").waitFor();
    expect(await coach(page).boundingBox()).toEqual(sizeBefore);
    await press(page, "Restart");
    await coach(page).getByText("Step 1 of 7").waitFor();
    // A restart must replace the coach and not add a second one.
    expect(await coach(page).count()).toBe(1);
    await press(page, "Skip");
    await page.locator("body:not(.in-game)").waitFor();
    await join(page);
    // Nothing signals that an offer will not come, so the page gets 300 ms in which it could
    // wrongly show one.
    await page.waitForTimeout(300);
    expect(await prompt(page).count()).toBe(0);
    await page.close();
  });

  it("gives way to the back button and to other matches while it loads", async () => {
    const page = await openHome();
    const starting = page.getByText("Game is Starting...");
    const playAgain = async () => {
      await press(page, "Help");
      await press(page, "Play tutorial again");
      await starting.waitFor();
    };
    // No file of the map arrives, so loading fails. The page must report this and also take away
    // its notice about the start.
    await page.route("**/britannia/**", (route) => route.abort());
    await playAgain();
    await page.getByText("Connection error!").waitFor();
    await starting.waitFor({ state: "hidden" });
    await page.unroute("**/britannia/**");

    // The function given to a promise runs immediately, so `load` already is the resolver when the
    // constructor returns. The empty function only gives the variable a value until then.
    let load: () => void = () => {};
    const isLoaded = new Promise<void>((resolve) => {
      load = resolve;
    });
    // Holds back the map's main file until `load` is called, which keeps the tutorial loading for
    // as long as the test needs. `fallback` then lets the request continue as usual.
    await page.route("**/britannia/map.bin*", async (route) => {
      await isLoaded;
      await route.fallback();
    });
    await playAgain();
    await page.goBack();
    await starting.waitFor({ state: "hidden" });
    await playAgain();
    await requestLocalMatch(page, "local001", emptyMatch);
    // The map is released only after the other match was requested, so the tutorial's load ends
    // too late. It must not bring up the coach in the other match.
    load();
    await page.locator("heads-up-message").getByText("choose where you start").first().waitFor();
    expect(await coach(page).count()).toBe(0);
    await page.close();
  });

  it("does not replace a duel whose opponent is still missing", async () => {
    const page = await openHome();
    // Without an answer, the page keeps joining the duel.
    await page.route("**/api/**", () => {});
    await page.evaluate(() => {
      const detail = { gameID: "duel0001", source: "challenge-duel", tutorialGatePassed: true };
      document.dispatchEvent(new CustomEvent("join-lobby", { detail }));
    });
    await press(page, "Help");
    await press(page, "Play tutorial again");
    await page.getByText("Joining game…").waitFor();
    // This check does not wait. It counts because the page has already shown that it is still
    // joining the duel.
    expect(await page.getByText("Game is Starting...").isVisible()).toBe(false);
    await page.close();
  });

  it("is offered in a dialog whose keys do not reach the page below", async () => {
    const page = await openHome();
    // Opens a page below the dialog that a leaked Escape could close. If the key got through, the
    // current page would no longer be this one.
    await page.evaluate(() => window.showPage?.("page-join-lobby"));
    await join(page);
    await prompt(page).getByRole("button", { name: "Skip" }).press("Escape");
    expect(await page.evaluate(() => window.currentPageId)).toBe("page-join-lobby");
    await page.close();
  });

  it("covers neither the marked place nor the controls of a phone held sideways", async () => {
    const page = await openHome({ width: 667, height: 320 });
    await page.evaluate(() => {
      // Wraps the method that draws circles, before the map is drawn. The last circle on the
      // visible canvas leaves its centre in `markedPlace`.
      const { arc } = CanvasRenderingContext2D.prototype;
      CanvasRenderingContext2D.prototype.arc = function (x, y, ...rest) {
        // The centre is given before the canvas transform. With a scale of 2 and a shift of 10,
        // for instance, a centre at 5 lands on pixel 20.
        const place = this.getTransform().transformPoint({ x, y });
        // Circles on canvases that are not placed directly in the body do not count.
        const isOnScreen = this.canvas.parentElement === document.body;
        if (isOnScreen) globalThis.markedPlace = place;
        arc.call(this, x, y, ...rest);
      };
    });
    await startTutorial(page);
    const findElementAtMark = () =>
      page.evaluate(() => {
        // Before the first circle, the point (-1, -1) lies outside the window. No element is found
        // there, so the poll goes on.
        const { x, y } = globalThis.markedPlace ?? { x: -1, y: -1 };
        return document.elementFromPoint(x, y)?.tagName;
      });
    // The topmost element at the mark must be the canvas. If the coach covered the mark, its own
    // element would be found instead.
    await expect.poll(findElementAtMark, { timeout: 40_000 }).toBe("CANVAS");

    const { x, y } = await page.evaluate(() => globalThis.markedPlace ?? { x: 0, y: 0 });
    await page.mouse.click(x, y);
    await page.locator("control-panel").getByRole("slider").waitFor();
    // The last step has the longest text. A trial click fails if another element is in the way.
    await page.evaluate(reachLastStep, [UnitType.City, UnitType.Port] as const);
    await press(page, "Hint");
    await coach(page).getByText("Continue when you are ready").waitFor();
    await page.locator("control-panel").getByRole("slider").click({ trial: true });
    await page.locator("events-display button").first().click({ trial: true });
    await page.close();
  });

  it.each<[string, (page: Page) => Promise<unknown>]>([
    [
      "the phone's back button",
      (page) => page.evaluate(() => document.dispatchEvent(new Event("leave-lobby"))),
    ],
    ["another address", (page) => page.evaluate(() => location.assign("#elsewhere"))],
    [
      "a link to the app",
      (page) => page.evaluate(() => dispatchEvent(new Event("app-url-opened"))),
    ],
    ["another match", (page) => requestLocalMatch(page, "local001", emptyMatch)],
    ["a new page", (page) => page.reload()],
  ])("leaves nothing behind when left by %s", async (_way, leave) => {
    const page = await openHome();
    await startTutorial(page);
    await leave(page);
    await coach(page).waitFor({ state: "detached" });
    // A reload clears this flag, so the next match is requested only when the new page is ready
    // for it.
    await page.waitForFunction(() => globalThis.__APP_BOOTSTRAP_COMPLETE__);

    await requestLocalMatch(page, "local002", emptyMatch);
    await page.locator("heads-up-message").getByText("choose where you start").first().waitFor();
    expect(await coach(page).count()).toBe(0);
    // The tutorial was neither finished nor skipped, so it must be offered again, unlike after
    // "Skip" in the first test.
    await join(page);
    await prompt(page).waitFor();
    await page.close();
  });

  it.each<[string, (page: Page) => Promise<unknown>]>([
    ["its exit button", (page) => press(page, "Leave the match")],
    ["the browser's back button", (page) => page.evaluate(() => history.back())],
  ])("leads back to a friend's invitation when left by %s", async (_way, leave) => {
    const page = await openHome();
    // This time the question is accepted, so the player really leaves.
    page.on("dialog", (question) => void question.accept());
    await page.evaluate(() => {
      // Changes the address without loading the page. This is the address to which the tutorial
      // must lead back.
      history.replaceState(null, "", "?invitation");
      window.showPage?.("page-join-lobby");
    });
    await startTutorial(page);
    // The wait starts together with leaving, because the new page could otherwise load unnoticed.
    // The event delivers the page itself, whose address is checked next.
    const [arrival] = await Promise.all([page.waitForEvent("domcontentloaded"), leave(page)]);
    expect(new URL(arrival.url()).search).toBe("?invitation");
    await page.close();
  });

  it("is offered again when its match does not start", async () => {
    const page = await openHome();
    await page.evaluate(() => {
      // Creating a worker now throws, so the match cannot start. The class is replaced after the
      // app's own start, which it leaves undisturbed.
      globalThis.Worker = class {
        constructor() {
          throw new Error("no workers here");
        }
      } as unknown as typeof Worker;
    });
    await join(page);
    await press(page, "Start tutorial");
    await page.locator("#error-modal .close-btn").click();
    await join(page);
    await prompt(page).waitFor();
    await page.close();
  });
});
