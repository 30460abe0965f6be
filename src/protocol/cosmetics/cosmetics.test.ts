/*
 * Probes the limits of the cosmetics schemas with values on both sides of them. The console is
 * silenced before each test, and the mocks and the stubbed global are undone afterwards, so no
 * test sees the state of another.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ColorPaletteSchema, PatternDataSchema, PlayerCosmeticsSchema } from "./cosmetics";

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test("pattern data must be valid and not too long", () => {
  // The decoder's error is logged only where a `document` exists, so the test has to provide one.
  vi.stubGlobal("document", {});
  expect(PatternDataSchema.safeParse("AAAAAA").success).toBe(true);
  // One character above the limit. It must fail before decoding, as the single log entry expected
  // below belongs to "AAAA".
  expect(PatternDataSchema.safeParse("A".repeat(1404)).success).toBe(false);
  expect(PatternDataSchema.safeParse("AAAA").error?.issues).toMatchObject([
    { message: "Invalid pattern" },
  ]);
  expect(console.error).toHaveBeenCalledExactlyOnceWith(
    '"Pattern data is too short for the specified dimensions."',
  );
});

test.each([
  [{}, true],
  [{ flag: "" }, true],
  [{ flag: "il" }, false],
  [{ flag: `!${"a".repeat(128)}` }, false],
  [{ pattern: { name: "stripes_2", patternData: "ABMIVVU" } }, true],
  [{ pattern: { name: "Stripes", patternData: "ABMIVVU" } }, false],
  [{ pattern: { name: "a".repeat(33), patternData: "ABMIVVU" } }, false],
])("the cosmetics %j are valid: %s", (cosmetics, valid) => {
  expect(PlayerCosmeticsSchema.safeParse(cosmetics).success).toBe(valid);
});

test("the animation of a palette has limits", () => {
  const palette = { name: "dusk", primaryColor: "#0f172a", secondaryColor: "#fff" };
  const moves = (animation: object) =>
    ColorPaletteSchema.safeParse({ ...palette, animation: { type: "pulse", ...animation } })
      .success;
  // The upper limits themselves are allowed, while zero is not.
  expect([{}, { speedHz: 10 }, { amplitude: 360 }].every(moves)).toBe(true);
  expect([{ speedHz: 0 }, { speedHz: 11 }, { amplitude: 361 }].some(moves)).toBe(false);
});
