/*
 * Plays matches in a real browser page and checks which items a round menu offers, what choosing
 * them does, and when it ignores the player. A test starts with `open`, which keeps the page's
 * match object as a handle. It then presses on a map column, reads the shown ring as one line of
 * text, clicks items with the real mouse, and collects the events that the menu sent. The rules
 * about time are tested on a stopped clock, which moves only when the test moves it.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

/**
 * The tests let this much time pass after a change of rings before they expect a click to count.
 */
const RING_CHANGE_MS = 240;
/**
 * A press 299 ms after the menu closed still shows nothing, and one at 300 ms opens it.
 */
const REOPEN_MS = 300;

describeInBrowser("the radial menu", "tests/pages/radialMenu.html", ({ openPage }) => {
  const open = async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.radial);
    // A handle leaves the match inside the page. Its functions could not be copied out to the test
    // as plain data.
    const match = await page.evaluateHandle(() => globalThis.radial.startMatch());
    return {
      page,
      match,
      // Taking the events also empties the page's list, so a call returns just what happened since
      // the call before. An expected empty list therefore covers the whole stretch since then.
      events: () => match.evaluate(({ events }) => events.splice(0)),
      async press(column: number) {
        await match.evaluate(({ press }, place) => press(place), column);
        return shownItems(page);
      },
    };
  };

  // Call this after `open` and before the first press. From then on the page's timers stand still
  // until `runFor` moves them, so a test can stop in the middle of a ring change.
  const stopClock = async (page: Page) => {
    await page.clock.install({ time: 0 });
    await page.clock.pauseAt(1000);
  };

  /** The items of the current ring and the button in the centre. Disabled ones are in brackets. */
  const shownItems = (page: Page) =>
    page.locator(".radial-menu").evaluate((menu) => {
      // The parts come in document order, so the expected strings depend on the order in the
      // markup. A closed menu has no such parts and gives an empty string.
      const parts = [...menu.querySelectorAll(".current .slice, .center")];
      return parts
        .map((part) => {
          const name = part.getAttribute("data-item") ?? "center";
          return part.classList.contains("disabled") ? `(${name})` : name;
        })
        .join(" ");
    });

  // Clicks with the raw mouse at the middle of the icon, without checking that the item is enabled
  // or ready. That lets the tests also click while the menu should ignore them.
  const choose = async (page: Page, name: string) => {
    const part = name === "center" ? ".center" : `.current [data-item="${name}"]`;
    const icon = page.locator(`.radial-menu ${part} image`);
    // An icon that is still moving would be measured in one place and clicked in another.
    await icon.evaluate(() =>
      Promise.all(document.getAnimations().map(({ finished }) => finished)),
    );
    const box = await icon.boundingBox();
    if (!box) throw new Error(`${name} is not there`);
    await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2);
  };

  it("offers the actions that are possible at the clicked place", async () => {
    const { page, press } = await open();
    const places = {
      "the sea": [0, "(info) (boat) (ally_request) attack (center)"],
      wilderness: [4, "(info) (boat) (ally_request) attack center"],
      "own land": [7, "info (delete) (ally_request) build (center)"],
      "an enemy": [13, "info (boat) ally_request attack center"],
      "an ally": [17, "info ally_break (ally_request) attack center"],
      "an ally who left": [21, "info (boat) (ally_request) attack (center)"],
    } as const;
    for (const [name, [column, items]] of Object.entries(places)) {
      // The name stands on both sides so that a failed comparison tells which place it was.
      expect([name, await press(column)]).toEqual([name, items]);
    }
    await page.close();
  });

  it("performs the chosen action, with the share of troops that the player has set", async () => {
    const { page, press, events } = await open();
    await press(13);
    await choose(page, "center");
    expect(await events()).toEqual([["attack", { targetID: "blue", troops: 200 }]]);

    // This test runs on the real clock. The choice above closed the menu, and a press before the
    // wait is over would show nothing.
    await page.waitForTimeout(REOPEN_MS);
    await press(17);
    await choose(page, "center");
    expect(await events()).toMatchObject([["give", { troops: 200 }]]);
    expect(await shownItems(page)).toBe("");
    await page.close();
  });

  it("opens a second ring and returns, and ignores clicks while the rings move", async () => {
    const { page, press, events, match } = await open();
    const buildings =
      "(build_Port) build_Missile Silo build_SAM Launcher build_Defense Post build_City build_Factory center";
    await stopClock(page);
    expect(await press(8)).toContain("build");
    await choose(page, "build");
    expect(await shownItems(page)).toBe(buildings);
    // The ring has just changed and the clock stands still, so neither this click nor the next may
    // count. If they did, the city would be ordered or the first ring would come back.
    await choose(page, "build_City");
    await choose(page, "center");
    expect(await shownItems(page)).toBe(buildings);
    await page.clock.runFor(RING_CHANGE_MS);
    await choose(page, "center");
    await page.clock.runFor(RING_CHANGE_MS);
    expect(await shownItems(page)).toBe("info (delete) (ally_request) build (center)");

    await choose(page, "build");
    await page.clock.runFor(RING_CHANGE_MS);
    // The open ring still offers the city, but red can't pay for it any more.
    await match.evaluate(({ advance, red, menu }) => {
      advance(() => red.removeGold(red.gold()));
      menu.tick();
    });
    expect(await shownItems(page)).toBe(buildings);
    await choose(page, "build_City");
    // The events were not read earlier in this test, so this also proves that the early click on
    // the city sent nothing.
    expect(await events()).toEqual([]);
    expect(await shownItems(page)).toBe("");

    await page.clock.runFor(REOPEN_MS);
    await press(13);
    await choose(page, "attack");
    await page.clock.runFor(RING_CHANGE_MS);
    await choose(page, "center");
    // The first ring is on its way back, so this second click must be lost. On an enemy's land the
    // centre of the first ring attacks, and an event would show up below.
    await choose(page, "center");
    expect(await events()).toEqual([]);
    await page.close();
  });

  it("closes when the player clicks beside it, and does not open again at once", async () => {
    const { page, press, events } = await open();
    await stopClock(page);
    await press(8);
    await page.mouse.click(600, 600);
    expect(await events()).toEqual([["dismiss", {}]]);
    // One millisecond short of the wait. The refused press that follows must not start the wait
    // anew, since 1 ms more is enough to open the menu.
    await page.clock.runFor(REOPEN_MS - 1);
    expect(await press(8)).toBe("");
    await page.clock.runFor(1);
    expect(await press(8)).not.toBe("");
    await page.close();
  });

  it("ignores answers about an earlier place, and all answers after the match", async () => {
    const { page, press, match } = await open();
    const answer = () =>
      match.evaluate(({ delayed }) => {
        // The newest answer is given first, so the one for column 8 arrives after the one for
        // column 13. A menu that took the last answer to arrive would show the wrong place.
        for (const reply of delayed.answers?.splice(0).reverse() ?? []) reply();
      });
    await match.evaluate(({ delayed }) => {
      delayed.answers = [];
    });
    await press(8);
    await press(13);
    await answer();
    // Column 8 is the player's own land and offers no attack, so this word shows that the ring
    // belongs to column 13.
    expect(await shownItems(page)).toContain("attack");

    await press(8);
    await match.evaluate(({ menu }) => menu.destroy());
    await answer();
    expect(await page.locator(".radial-menu").count()).toBe(0);
    await page.close();
  });

  it("deletes the nearest building after the cooldown, but no ship", async () => {
    const { page, press, match, events } = await open();
    // The ship stands on the pressed column 11, the defence post two columns away and the city
    // four. If ships counted, the ship would be the nearest; the expected id is the post's,
    // `ids[1]`.
    const ids = await match.evaluate(({ build }) => [
      build("City", 7),
      build("DefensePost", 9),
      build("TransportShip", 11),
    ]);
    await press(11);
    const cooldown = page.locator(".radial-menu .cooldown");
    expect(await cooldown.textContent()).toBe("15s");
    await match.evaluate(({ advance, menu }) => {
      // The shown 15 seconds are used up by 150 ticks, which makes ten ticks a second.
      for (let tick = 0; tick < 150; tick++) advance();
      menu.tick();
    });
    await cooldown.waitFor({ state: "detached" });
    await choose(page, "delete");
    expect(await events()).toEqual([["delete", { unitId: ids[1] }]]);
    await page.close();
  });
});
