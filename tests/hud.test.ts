/*
 * Runs the in-game panels in a browser page and checks what a player sees and can press there, on
 * a laptop screen and on a phone. The tests get a page from `open` or `openOnPhone`, which wait
 * until the page offers its `hud` object, and start a match through it. The match then moves on by
 * calls of the returned `tick`, often with a callback that changes the game. Handles from
 * `evaluateHandle` keep the match inside the page, so that later steps of a test act on the same
 * objects.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { UnitType } from "../src/protocol/vocabulary";
import { describeInBrowser } from "./browser";

describeInBrowser("the panels around the map", "tests/pages/hud.html", ({ openPage }) => {
  const open = async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.hud);
    return page;
  };
  // The detail is passed on unchecked, so a test can send malformed values as well as proper
  // messages.
  const show = (page: Page, detail: unknown) =>
    page.evaluate((value) => {
      dispatchEvent(new CustomEvent("show-message", { detail: value }));
    }, detail);

  it("show one message at a time, each for its own duration", async () => {
    const page = await open();
    const toast = page.locator("heads-up-message [role=status]");
    // The fake clock has to be in place before the first message. A timeout started on the real
    // clock would not react to `runFor`.
    await page.clock.install();
    // An installed clock also runs by itself until it is paused.
    await page.clock.pauseAt(Date.now() + 60_000);
    // The first message alone would last until 4000 ms. The second replaces it at 500 ms and names
    // no duration. It is still there at 500 + 1900 = 2400 ms and gone at 2600 ms, so it ends by
    // its own time, about two seconds, and not by the 4000 ms of the first.
    await show(page, { message: "First", color: "red", duration: 4000 });
    await page.clock.runFor(500);
    await show(page, { message: "<b>Second</b>", color: "amber" });
    // Neither of these two details carries a text to show, so they must leave the second message
    // in place.
    await show(page, { message: 3 });
    await show(page, null);
    await page.clock.runFor(1900);
    // The tags have to arrive as visible characters. If the toast parsed them as markup,
    // `textContent` would be just the word between them.
    expect((await toast.textContent())?.trim()).toBe("<b>Second</b>");
    await page.clock.runFor(200);
    expect((await toast.textContent())?.trim()).toBe("");
    await page.close();
  });

  it("show the state of the match, and forget it when the next match starts", async () => {
    const page = await open();
    const banner = page.locator("heads-up-message .hud-panel");
    await page.evaluate(() => globalThis.hud.startMatch(true).tick());
    expect(await banner.textContent()).toContain(
      "Click on the map to choose where you start (10s)",
    );
    await page.evaluate(() => {
      const { players, tick } = globalThis.hud.startMatch(true);
      // As soon as red has a place to start, the banner stops asking for one and counts down.
      tick(() => players.red.setSpawnTile(1));
    });
    await banner.getByText("The match starts in 10s").waitFor();
    await page.evaluate(() => {
      const { game, tick } = globalThis.hud.startMatch(false);
      tick(() => game.setPaused(true));
      tick();
    });
    expect(await banner.textContent()).toContain("Game paused");
    // The page reconnects during the pause, in which no tick follows.
    await page.evaluate(() => {
      const { game, tick } = globalThis.hud.startMatch(false);
      // The lost connection is announced before the pause, so the banner stays away although the
      // game is paused. The later `notifyWsOpen` has to bring it back by itself, because the test
      // runs no tick in between.
      globalThis.hud.notifyReconnecting();
      tick(() => game.setPaused(true));
      tick();
    });
    await banner.waitFor({ state: "detached" });
    await page.evaluate(() => globalThis.hud.notifyWsOpen({ inActiveGame: false }));
    expect(await banner.textContent()).toContain("Game paused");
    // This match is never paused. A banner that stayed here would still be showing the state of
    // the match before.
    await page.evaluate(() => globalThis.hud.startMatch(false).tick());
    await banner.waitFor({ state: "detached" });
    await page.close();
  });

  it("let the player choose an affordable building, and cancel the choice without gold", async () => {
    const page = await open();
    // A small laptop. Touch screens of this size have other controls.
    await page.setViewportSize({ width: 853, height: 533 });
    // Evaluating on this handle passes the live object and not a copy, so `uiState` is read as the
    // panels left it.
    const match = await page.evaluateHandle(() => globalThis.hud.startMatch(false));
    const tick = () => match.evaluate(({ tick }) => tick());
    const chosen = () => match.evaluate(({ match }) => match.uiState.ghostStructure);
    const item = (name: string) => page.locator("unit-display").getByRole("button", { name });
    await tick();
    await tick();

    await item("City").click();
    expect(await chosen()).toBe("City");
    // Pressing the chosen building again takes the choice back.
    await item("City").click();
    expect(await chosen()).toBeNull();
    // Atom bombs need a silo, which red does not have.
    await item("Atom Bomb").click({ force: true });
    expect(await chosen()).toBeNull();

    // The panel shows the choice at once, not only after the next tick.
    await match.evaluate(({ chooseCity }) => chooseCity());
    await page.locator("unit-display [aria-pressed=true]").waitFor();
    // Nothing but the gold changes in this tick. The choice must therefore be compared with the
    // price while it lasts, and not only at the moment of the click.
    await match.evaluate(({ players, tick }) => tick(() => players.red.removeGold(600_000n)));
    expect(await chosen()).toBeNull();
    await page.close();
  });

  // Turns an open page into a phone of the given size. The commands belong to the DevTools
  // protocol, so this needs a Chromium browser. Callers start their match afterwards, when the
  // emulation is already active. The session is returned as well because it can send the two
  // halves of a touch separately.
  const openOnPhone = async (width: number, height: number) => {
    const page = await open();
    const phone = await page.context().newCDPSession(page);
    const screen = { width, height, deviceScaleFactor: 1, mobile: true };
    await phone.send("Emulation.setDeviceMetricsOverride", screen);
    await phone.send("Emulation.setTouchEmulationEnabled", { enabled: true });
    return { page, phone };
  };

  it("keep tools and answers in reach while the panel of events grows and shrinks", async () => {
    const { page } = await openOnPhone(360, 400);
    const match = await page.evaluateHandle(() => {
      document.body.append(document.createElement("control-panel"));
      return globalThis.hud.startMatch(false);
    });
    // Pins both panels to the bottom edge with the given height. Each call adds another style
    // sheet with the same selector, so the latest one wins. The callers poll for the result, since
    // the layout may settle some time after the ticks.
    const resizeEvents = async (height: number) => {
      const place = "display: block; position: fixed; inset: auto 0 0; height:";
      const content = `control-panel, events-display { ${place} ${height}px }`;
      await page.addStyleTag({ content });
      for (let i = 0; i < 3; i++) await match.evaluate(({ tick }) => tick());
    };
    const rail = page.locator("[data-rail=left]");
    // Gives the pixels of the rail that can be reached only by scrolling, or 0 if everything fits.
    const hiddenPart = () => rail.evaluate((box) => box.scrollHeight - box.clientHeight);
    const city = rail.getByLabel("City");

    // A panel of 160 px leaves 240 of the 400 px, too few for the whole rail, which must then
    // scroll. With 60 px, 340 px remain and everything fits. The City button has to keep its exact
    // place in both cases, or it would slip away from a finger aiming at it.
    await resizeEvents(160);
    await expect.poll(hiddenPart).toBeGreaterThan(0);
    const place = await city.boundingBox();
    await resizeEvents(60);
    await expect.poll(hiddenPart).toBe(0);
    expect(await city.boundingBox()).toEqual(place);

    await match.evaluate(({ chooseCity }) => chooseCity());
    const cancel = page.locator("mobile-build-launchers").getByText("Cancel");
    await cancel.waitFor();
    await resizeEvents(160);
    const bottomOfCancel = () => cancel.evaluate((box) => box.getBoundingClientRect().bottom);
    // The upper edge of the panel lies at 400 - 160 = 240 px. If Cancel reached further down, the
    // panel would overlap its height.
    await expect.poll(bottomOfCancel).toBeLessThan(400 - 160);
    await page.close();
  });

  it("choose no building with the finger that launched the last bomb", async () => {
    const { page, phone } = await openOnPhone(390, 844);
    const match = await page.evaluateHandle(() => globalThis.hud.startMatch(false));
    const tick = () => match.evaluate(({ tick }) => tick());
    await match.evaluate(
      ({ tick, game, players: { red } }, silo) =>
        tick(() => {
          // Gold and silo arrive in one tick, before the test opens the attack buttons, so that
          // the bomb can be chosen.
          red.addGold(5_000_000n);
          red.buildUnit(silo, game.ref(0, 0));
        }),
      UnitType.MissileSilo,
    );
    await tick();
    const button = (name: string) => page.locator("mobile-build-launchers").getByLabel(name);
    await button("Attack").click();
    await button("Atom Bomb").click();

    const launch = await page.getByRole("button", { name: "Launch" }).boundingBox();
    // The finger lands 20 px inside the upper left corner of the button.
    const finger = { x: (launch?.x ?? 0) + 20, y: (launch?.y ?? 0) + 20 };
    // The touch is sent in two halves because a complete tap would leave no time for the controls
    // to change under the finger.
    await phone.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [finger] });
    // Leaves red with exactly 500,000 gold, however much it had: from 5,000,000, for example,
    // 4,500,000 would go. The launch controls then give way to the list with the City button while
    // the finger is still down.
    await match.evaluate(({ tick, players }) =>
      tick(() => players.red.removeGold(players.red.gold() - 500_000n)),
    );
    await button("City").waitFor();
    await phone.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
    // If the browser turns the touch into a click, it does so before the next frame.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    expect(await match.evaluate(({ match }) => match.uiState.ghostStructure)).toBeNull();
    await page.close();
  });

  it("ask for answers to requests, and keep the microphone button", async () => {
    const page = await open();
    const news = page.locator("events-display");
    const match = await page.evaluateHandle(() => globalThis.hud.startMatch(false));
    const anchor = page.locator("#voice-ptt-anchor");
    // This text comes from outside the panel's own rendering. It would be lost if the panel
    // replaced the anchor when the player hides or shows the events.
    await anchor.evaluate((place) => place.append("microphone"));
    const emitted = await match.evaluateHandle(({ match: { eventBus } }) => {
      const contents: string[] = [];
      // Records the property names of each event on this bus, joined by commas, and still passes
      // the event on, so the match reacts as usual. `bind` is needed because `emit` is called
      // without its object below.
      const emit = eventBus.emit.bind(eventBus);
      eventBus.emit = (event) => {
        contents.push(Object.keys(event).join());
        emit(event);
      };
      return contents;
    });
    const button = (name: string) => news.getByRole("button", { name });
    await match.evaluate(({ tick, players: { red, blue } }) =>
      tick(() => void blue.createAllianceRequest(red)),
    );
    await button("Focus").click();
    // Tick and reading share one evaluation, so the buttons are read right after the panel has
    // rendered. Separate calls from the test would let time pass, in which a briefly disabled
    // button could become enabled.
    const areAnswersDisabled = await match.evaluate(async ({ tick, players: { red, green } }) => {
      tick(() => void green.createAllianceRequest(red));
      const panel = document.querySelector("events-display")!;
      await panel.updateComplete;
      return [...panel.querySelectorAll<HTMLButtonElement>(".btn")].map((each) => each.disabled);
    });
    // The new request moved to the place of another one, where the player may be about to click.
    expect(areAnswersDisabled).toEqual([false, true]);
    const setPaused = (isPaused: boolean) =>
      match.evaluate(({ tick, game }, value) => tick(() => game.setPaused(value)), isPaused);
    await setPaused(true);
    expect(await button("Accept").first().isDisabled()).toBe(true);
    await setPaused(false);
    // The array serves only for its length of two, one round for each request. `click` waits until
    // the button is enabled, so a request that is still locked delays the loop but doesn't break
    // it.
    for (const _request of areAnswersDisabled) await button("Accept").last().click();
    expect(await news.getByText("requests an alliance").count()).toBe(0);

    await button("Hide").click();
    expect(await anchor.textContent()).toBe("microphone");
    expect(await anchor.getAttribute("data-voice-anchor")).toBe("collapsed");
    // The message arrives while the panel is hidden, so the button that shows the events again has
    // to count it.
    await match.evaluate(({ tick, game }) =>
      tick(() => game.displayMessage("<b>Land</b><img src='x' onerror='alert()'>", 3, null)),
    );
    const show = button("Show Events");
    expect(await show.textContent()).toMatch(/\b1\b/);
    await show.click();
    // After the word Land, neither the attributes of the image nor an opening bold tag may follow.
    // The `s` flag lets the search continue across line breaks.
    expect(await news.locator("li").innerHTML()).toMatch(/Land(?!.*(onerror|src|<b>))/s);
    expect(await anchor.textContent()).toBe("microphone");
    // The bus may have carried other events too. These three shapes must be among them, in any
    // order.
    expect(await emitted.jsonValue()).toEqual(
      expect.arrayContaining(["player", "requestor,recipient", "visible"]),
    );
    await page.close();
  });

  it("measure the performance until the player closes that panel, and report a failed copy", async () => {
    const page = await open();
    const overlay = page.locator("performance-overlay");
    await page.evaluate(() => {
      const { match } = globalThis.hud.startMatch(false);
      match.userSettings.set("settings.performanceOverlay", true);
      // Both ways of copying have to fail for the error to appear: the clipboard is missing, and
      // `execCommand` reports false. `clipboard` is a getter without a setter, so a plain
      // assignment would not replace it.
      Object.defineProperty(navigator, "clipboard", { value: undefined });
      document.execCommand = () => false;
    });
    await overlay.getByRole("button", { name: "Copy JSON" }).click();
    await overlay.getByRole("button", { name: "Failed to copy" }).waitFor();
    await overlay.getByRole("button", { name: "Close" }).click();
    await overlay.locator(".panel").waitFor({ state: "detached" });
    // Closing the panel also has to store the setting. Otherwise the next visit would open it
    // again.
    expect(await page.evaluate(() => localStorage.getItem("settings.performanceOverlay"))).toBe(
      "false",
    );
    await page.close();
  });
});
