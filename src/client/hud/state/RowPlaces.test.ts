/*
 * Checks with a fake clock when rows count as settled. Each step updates twice with the same keys,
 * which also proves that an unchanged place doesn't restart the timer.
 */
import { expect, it, vi } from "vitest";
import { RowPlaces } from "./RowPlaces";

it("settles a row after a second in the same place", () => {
  vi.useFakeTimers();
  const onSettled = vi.fn();
  const places = new RowPlaces(onSettled);
  const settledAfter = (ms: number, keys: readonly string[]) => {
    places.update(keys);
    vi.advanceTimersByTime(ms);
    places.update(keys);
    return keys.filter((key) => places.isSettled(key)).join("");
  };
  expect(settledAfter(999, ["a", "b"])).toBe("");
  expect(onSettled).not.toHaveBeenCalled();
  expect(settledAfter(1, ["a", "b"])).toBe("ab");
  expect(onSettled).toHaveBeenCalled();
  // A second line moves the first one up.
  expect(settledAfter(0, ["a", "b", "c"])).toBe("");
  expect(settledAfter(1000, ["a", "b", "c"])).toBe("abc");
  expect(settledAfter(0, ["a", "b", "c", "d"])).toBe("abc");
  // Without `a`, `b` and `d` change sides and `c` moves up a line.
  expect(settledAfter(0, ["b", "c", "d"])).toBe("");
  vi.useRealTimers();
});
