/*
 * Checks how often QuickPress runs its action for a sequence of events. The fake clock has to
 * drive `performance.now()` too, since the debounce reads it.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { QuickPress } from "./QuickPress";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// Each number is the pause in milliseconds after its event. In the quick case the second press
// comes at 300, below 400, and its click at 500 only ends that press.
it.each([
  [
    "a tap",
    [
      ["pointerdown", 50],
      ["click", 0],
    ],
    1,
  ],
  [
    "a slow press",
    [
      ["pointerdown", 600],
      ["click", 0],
    ],
    1,
  ],
  [
    "two taps that follow too quickly",
    [
      ["pointerdown", 50],
      ["click", 250],
      ["pointerdown", 200],
      ["click", 0],
    ],
    1,
  ],
  [
    "two taps",
    [
      ["pointerdown", 50],
      ["click", 400],
      ["pointerdown", 50],
      ["click", 0],
    ],
    2,
  ],
  [
    "a key",
    [
      ["click", 500],
      ["click", 0],
    ],
    2,
  ],
] as const)("runs the action for %s: %j", (_press, events, runs) => {
  const action = vi.fn();
  const press = new QuickPress(action);
  for (const [type, pause] of events) {
    press.handle(new Event(type));
    vi.advanceTimersByTime(pause);
  }
  expect(action).toHaveBeenCalledTimes(runs);
});
