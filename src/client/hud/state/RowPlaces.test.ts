import { expect, it, vi } from "vitest";
import { RowPlaces } from "./RowPlaces";

it("counts a row as new until it has stood in one place for a second", () => {
  vi.useFakeTimers();
  const places = new RowPlaces();
  const settledAfter = (ms: number, keys: readonly string[]) => {
    places.update(keys);
    vi.advanceTimersByTime(ms);
    places.update(keys);
    return keys.filter((key) => places.isSettled(key)).join("");
  };
  expect(settledAfter(999, ["a", "b"])).toBe("");
  expect(settledAfter(1, ["a", "b"])).toBe("ab");
  // Another line lifts the first.
  expect(settledAfter(0, ["a", "b", "c"])).toBe("");
  expect(settledAfter(1000, ["a", "b", "c"])).toBe("abc");
  expect(settledAfter(0, ["a", "b", "c", "d"])).toBe("abc");
  expect(settledAfter(0, ["b", "c", "d"])).toBe("");
  vi.useRealTimers();
});
