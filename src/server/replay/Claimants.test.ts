/*
 * Checks how long false reports keep a player from causing replays, with fake timers that stand in
 * for the waiting.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Claimants } from "./Claimants";

afterEach(() => void vi.useRealTimers());

test("a player with false reports is ignored longer each time, other players never", async () => {
  vi.useFakeTimers();
  const claimants = new Claimants();
  const minute = 60_000;
  // The time doubles with each false report, and the fifth would give 16 minutes without the limit
  // of 10.
  for (const minutes of [1, 2, 4, 8, 10, 10]) {
    // Keeps the replay open until the test decides its result.
    let finishReplay: (isRight: boolean) => void = () => {};
    const judged = claimants.judge(
      ["liar"],
      () => new Promise((resolve) => (finishReplay = resolve)),
    );
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    // A true report in another match does not change this.
    await claimants.judge(["liar", "fox"], async () => true);
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    expect(claimants.queueFor(["liar", "fox"])).toBe("verdicts");
    finishReplay(false);
    await judged;
    vi.advanceTimersByTime(minutes * minute - 1);
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    vi.advanceTimersByTime(1);
    expect(claimants.queueFor(["liar"])).toBe("lowPriority");
  }
  // Old reports are forgotten an hour after the ignored time ends, but only when another judgement
  // begins, hence the report of owl.
  vi.advanceTimersByTime(61 * minute);
  await claimants.judge(["owl"], async () => true);
  expect(claimants.queueFor(["liar"])).toBe("verdicts");
});
