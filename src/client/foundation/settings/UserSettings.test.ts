/*
 * Checks `UserSettings` and the counter of games against the shared `localStore`. A stub of
 * `dispatchEvent` collects the details of change events in `changes`, while `store` records the
 * keys that a test writes directly. After each test the keys of both lists are removed, so no
 * value reaches the next test. A key that is written without an event or `store` has to be added
 * to `stored` by hand.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { CosmeticsCatalog } from "../../../protocol/cosmetics/cosmetics";
import { localStore } from "../storage";
import { getGamesPlayed, incrementGamesPlayed } from "./gamesPlayed";
import { SELECTED_PATTERN_KEY, UserSettings } from "./UserSettings";

const settings = new UserSettings();
let changes: { key: string; value: boolean | number }[];
let stored: string[];

/** Stores a value that is removed after the test. */
function store(key: string, value: string) {
  localStore.set(key, value);
  stored.push(key);
}

beforeEach(() => {
  changes = [];
  stored = [];
  vi.stubGlobal("dispatchEvent", (event: CustomEvent) => changes.push(event.detail));
});

afterEach(() => {
  vi.unstubAllGlobals();
  for (const key of [...stored, ...changes.map((change) => change.key)]) localStore.remove(key);
});

describe("UserSettings", () => {
  it("uses the default for an invalid stored value", () => {
    // Only the exact texts "true" and "false" count, so "FALSE" gives the default. "loud" parses
    // to NaN, which gives the default volume of 1.
    store("settings.emojis", "FALSE");
    store("settings.soundEffectsVolume", "loud");
    expect(settings.emojis()).toBe(true);
    expect(settings.soundEffectsVolume()).toBe(1);
  });

  it("sends an event with the new value when a setting changes", () => {
    settings.toggleEmojis();
    settings.setSoundEffectsVolume(0.25);
    expect(changes).toEqual([
      { key: "settings.emojis", value: false },
      { key: "settings.soundEffectsVolume", value: 0.25 },
    ]);
    // New instances prove that the values come from the store and not from a field of `settings`.
    expect(new UserSettings().emojis()).toBe(false);
    expect(new UserSettings().soundEffectsVolume()).toBe(0.25);
  });

  it("stores a setting even if no event can be sent", () => {
    // Calling undefined throws inside `emitChange`, which has to catch the error.
    vi.stubGlobal("dispatchEvent", undefined);
    settings.setFloat("settings.backgroundMusicVolume", 0.5);
    // No event has put this key into `changes`, so it is listed here for removal.
    stored.push("settings.backgroundMusicVolume");
    expect(settings.backgroundMusicVolume()).toBe(0.5);
  });

  it("applies dark mode with each method that changes it", () => {
    const toggle = vi.fn();
    // `showDarkMode` uses nothing else of the document, so this stub is enough.
    vi.stubGlobal("document", { documentElement: { classList: { toggle } } });
    settings.toggleDarkMode();
    settings.set("settings.darkMode", false);
    // The default is false, so toggling passes true. The second call passes the false that `set`
    // has just stored.
    expect(toggle.mock.calls).toEqual([
      ["dark", true],
      ["dark", false],
    ]);
  });

  it("reads the cost label's setting from its former key", () => {
    store("settings.ghostPricePill", "false");
    // The new key has no value yet, so the "false" under the former key counts. Toggling then
    // writes "true" under the new key, which takes precedence although the former key still holds
    // "false".
    expect(settings.cursorCostLabel()).toBe(false);
    settings.toggleCursorCostLabel();
    expect(settings.cursorCostLabel()).toBe(true);
  });

  it.each([
    ["0", 10],
    ["-5", 10],
    ["much", 10],
    ["Infinity", 10],
    ["2.6", 3],
    ["25", 25],
  ])("uses only positive whole increments of the attack ratio: %s", (text, increment) => {
    // "2.6" is rounded to 3. `parseFloat` accepts "Infinity", so that case needs the check for a
    // finite number, while "0" and "-5" fail the check for a positive one.
    store("settings.attackRatioIncrement", text);
    expect(settings.attackRatioIncrement()).toBe(increment);
  });

  it("removes the stored flag if the player chooses none, and sends no event", () => {
    for (const none of ["xx", "", undefined]) {
      // A real flag is stored first in each round, so the null below shows a removal and not just
      // an empty store.
      settings.setFlag("ir");
      expect(settings.getFlag()).toBe("ir");
      settings.setFlag(none);
      expect(localStore.get("flag")).toBeNull();
    }
    // Written past `setFlag`, which would have removed it, to show that `getFlag` also treats "xx"
    // as no flag.
    store("flag", "xx");
    expect(settings.getFlag()).toBeUndefined();
    expect(changes).toEqual([]);
  });

  it.each([
    ["pattern:waves:dawn", "waves", "dawn"],
    ["waves:dawn", "waves", "dawn"],
    ["waves", "waves", undefined],
    ["waves:constructor", "waves", undefined],
    ["constructor", undefined, undefined],
  ])("finds the chosen pattern from %j", (selection, name, palette) => {
    // Plain objects inherit a `constructor` property, so the lookups must not take that name for a
    // pattern or a palette.
    const catalog: CosmeticsCatalog = {
      patterns: { waves: { name: "waves", pattern: "AAAA", affiliateCode: null, product: null } },
      colorPalettes: { dawn: { name: "dawn", primaryColor: "#fff", secondaryColor: "#000" } },
    };
    store(SELECTED_PATTERN_KEY, selection);
    const chosen = settings.getSelectedPatternName(catalog);
    expect([chosen?.name, chosen?.colorPalette?.name]).toEqual([name, palette]);
    expect(settings.getSelectedPatternName(null)).toBeUndefined();
  });
});

it("counts from zero if the stored number of games is invalid", () => {
  // The text parses to NaN, which counts as 0, so one increment gives 1.
  store("gamesPlayed", "many");
  incrementGamesPlayed();
  expect(getGamesPlayed()).toBe(1);
});
