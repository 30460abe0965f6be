/*
 * Checks reading, first codes, conflicts and the refusal of damaged data against the real local
 * store.
 */
import { afterEach, expect, test, vi } from "vitest";
import { KEYBINDS_KEY } from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";
import { isKeyTaken, readSavedKeybinds, savedCode } from "./savedKeybinds";

afterEach(() => {
  vi.restoreAllMocks();
  // Clears the stored text so that no test sees the data of the one before.
  localStore.remove(KEYBINDS_KEY);
});

test("reads saved keybinds, also those with several keys or after a reset", () => {
  const saved = {
    zoomOut: { value: ["KeyE", "KeyQ"] },
    moveUp: { value: "ArrowUp", key: "ArrowUp" },
  };
  localStore.set(KEYBINDS_KEY, JSON.stringify(saved));
  const keybinds = readSavedKeybinds()!;
  expect(keybinds).toEqual(saved);
  expect(savedCode(keybinds, "zoomOut")).toBe("KeyE");
  expect(isKeyTaken(keybinds, "zoomIn", "KeyE")).toBe(true);
  // KeyQ is only the second code of zoomOut, so it does not count as taken.
  expect(isKeyTaken(keybinds, "zoomIn", "KeyQ")).toBe(false);
  expect(isKeyTaken(keybinds, "zoomIn", "KeyW")).toBe(false);
});

// The first text cannot be parsed, and the next two are not plain objects. In the last, one wrong
// value voids the valid entry beside it too.
test.each(["{", "[]", "null", '{"zoomIn":{"value":"KeyE"},"zoomOut":{"value":7}}'])(
  "ignores damaged keybinds: %s",
  (text) => {
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    localStore.set(KEYBINDS_KEY, text);
    expect(readSavedKeybinds()).toBeNull();
    expect(warn).toHaveBeenCalledOnce();
  },
);
