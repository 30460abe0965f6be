/*
 * Plays a second browser tab against `MultiTabLock` by writing the shared storage entry directly.
 * Fake time drives the renewal and expiry of the lock, and `penalties` collects the durations that
 * the lock reports.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";
import { MultiTabLock } from "./MultiTabLock";

const lockKey = "multi-tab-lock";
const heldBy = (owner: string) => JSON.stringify({ owner, timestamp: Date.now() });
const owner = (): string => JSON.parse(localStorage.getItem(lockKey) ?? "{}").owner;

let events: EventTarget;
let penalties: number[];

/** Writes the lock as another tab would, with the event that this tab gets. */
function writeElsewhere(newValue: string): void {
  localStorage.setItem(lockKey, newValue);
  // Browsers send `storage` events only to other tabs, so the test sends this one itself.
  events.dispatchEvent(Object.assign(new Event("storage"), { key: lockKey, newValue }));
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  openFakePage();
  // A new target for each test, so listeners of an earlier lock can't react to later events.
  events = new EventTarget();
  vi.stubGlobal("addEventListener", events.addEventListener.bind(events));
  vi.stubGlobal("removeEventListener", events.removeEventListener.bind(events));
  penalties = [];
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("penalizes the tab that no longer has the lock, until the other tab is gone", () => {
  const lock = new MultiTabLock();
  lock.startMonitoring((durationMs) => penalties.push(durationMs));
  const me = owner();
  vi.advanceTimersByTime(60_000);
  expect(penalties).toEqual([]);

  writeElsewhere(heldBy("other"));
  // The second write finds the lock already lost, so it adds no penalty.
  writeElsewhere(heldBy("other"));
  expect(penalties).toEqual([10_000]);
  // The other tab has crashed and no longer renews the lock.
  vi.advanceTimersByTime(3000);
  expect(owner()).toBe("other");
  // Four seconds after its last timestamp, the other tab's lock counts as abandoned.
  vi.advanceTimersByTime(1000);
  expect(owner()).toBe(me);
  writeElsewhere(heldBy("other"));
  expect(penalties).toHaveLength(2);
  lock.stopMonitoring();
  // Stopping leaves a lock alone that belongs to another tab.
  expect(owner()).toBe("other");
});

it("replaces an invalid lock, and removes its own when the page closes", () => {
  const lock = new MultiTabLock();
  lock.startMonitoring((durationMs) => penalties.push(durationMs));
  const me = owner();
  vi.spyOn(console, "error").mockReturnValue();
  // One text that can't be parsed, and two that parse but hold no owner.
  for (const nonsense of ["{", "null", "7"]) {
    writeElsewhere(nonsense);
    vi.advanceTimersByTime(1000);
    expect(owner()).toBe(me);
  }
  expect(penalties).toEqual([]);
  events.dispatchEvent(new Event("pagehide"));
  expect(localStorage.getItem(lockKey)).toBeNull();
});
