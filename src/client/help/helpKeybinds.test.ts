/*
 * Tests the path from stored key settings to the labels on the help page, including damaged
 * settings.
 */
import { afterEach, expect, it, vi } from "vitest";
import { localStore } from "../foundation/storage";
import { getKeybinds, getKeyLabel } from "./helpKeybinds";

// Stored keys would otherwise leak into later tests.
afterEach(() => localStore.remove("settings.keybinds"));

it("shows the player's keys, and the default keys of unbound actions", () => {
  const stored = {
    zoomIn: { value: "Numpad8", key: "8" },
    moveUp: "ArrowUp",
    moveDown: { value: ["KeyX"] },
    pushToTalk: { value: "Null" },
    shiftKey: null,
  };
  localStore.set("settings.keybinds", JSON.stringify(stored));
  const { zoomIn, moveUp, moveDown, pushToTalk, shiftKey, resetGfx } = getKeybinds();
  const labels = [zoomIn, moveUp, moveDown, pushToTalk, shiftKey, resetGfx].map(getKeyLabel);
  // The object and the bare string are used. The array, "Null" and null are rejected, so S, V and
  // Shift are defaults, as is R, which was not stored.
  expect(labels).toEqual(["Num 8", "↑", "S", "V", "⇧ Shift", "R"]);
  expect(["Digit7", "NumpadEnter", "Minus", "MetaRight", ""].map(getKeyLabel)).toEqual([
    "7",
    "Num Enter",
    "Minus",
    "⌘",
    "",
  ]);

  // "{" fails in the parser, while "null" is valid JSON but no table. Both must warn once and give
  // the defaults.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  for (const broken of ["{", "null"]) {
    localStore.set("settings.keybinds", broken);
    expect(getKeybinds().zoomIn).toBe("KeyE");
  }
  expect(warn).toHaveBeenCalledTimes(2);
});
