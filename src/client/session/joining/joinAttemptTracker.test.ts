/*
 * Follows one tracker through repeated taps, a superseded attempt, a completed one and a failed
 * one, then compares the reports it sent.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FakeServices } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

beforeEach(() => {
  // The tracker measures taps with Date.now, which the fake timers control.
  vi.useFakeTimers();
  openFakePage();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a tap begins an attempt, and both are reported", async () => {
  const services = new FakeServices();
  const { JoinAttemptTracker } = await import("./joinAttemptTracker");
  const tracker = new JoinAttemptTracker();
  const begin = (gameID: string) => {
    const attempt = tracker.begin({ gameID });
    return attempt === "debounced" ? null : attempt;
  };

  const first = begin("gameA")!;
  vi.advanceTimersByTime(500);
  expect(begin("gameA")).toBeNull();
  vi.advanceTimersByTime(400);
  // Now 900 ms after the first tap, past the limit of 800. The ignored tap at 500 ms didn't
  // restart the wait, or only 400 ms would count.
  const second = begin("gameA")!;
  expect(first.signal.aborted).toBe(true);
  expect([tracker.isCurrent(first.id), tracker.isCurrent(second.id)]).toEqual([false, true]);

  // The first attempt is no longer current, so this changes and reports nothing.
  tracker.fail(first.id, "late");
  tracker.complete(second.id);
  vi.advanceTimersByTime(60_000);
  // In a match, a tap on the same game is ignored however much time has passed.
  expect(begin("gameA")).toBeNull();
  const third = begin("gameB")!;
  tracker.fail(third.id, "join_error");
  expect(tracker.getState()).toBe("failed");
  // Starting the third attempt aborted the second, but without an abandonment report, as it had
  // reached the match. Failing doesn't abort the signal.
  expect(second.signal.aborted).toBe(true);
  expect(third.signal.aborted).toBe(false);

  // An event right after another report is not reported, unless it is a failure.
  const reports = await Promise.all(services.requests.map((request) => request.json()));
  const { joinAttemptId } = first;
  expect(reports).toMatchObject([
    { event: "card_tapped", joinAttemptId, source: "public", platform: "web" },
    { event: "abandonment", joinAttemptId, outcome: "superseded" },
    { event: "card_tapped", joinAttemptId: third.joinAttemptId },
    { event: "terminal_failure", outcome: "join_error" },
  ]);
});
