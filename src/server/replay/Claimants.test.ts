import { afterEach, expect, test, vi } from "vitest";
import { Claimants } from "./Claimants";

afterEach(() => void vi.useRealTimers());

test("whoever claims falsely waits longer each time, and nobody else does", async () => {
  vi.useFakeTimers();
  const claimants = new Claimants();
  const minute = 60_000;
  for (const minutes of [1, 2, 4, 8, 10, 10]) {
    let answer: (isRight: boolean) => void = () => {};
    const verdict = claimants.judge(["liar"], () => new Promise((resolve) => (answer = resolve)));
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    // The liar's word in a match that somebody else has judged changes nothing.
    await claimants.judge(["liar", "fox"], async () => true);
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    expect(claimants.queueFor(["liar", "fox"])).toBe("verdicts");
    answer(false);
    await verdict;
    vi.advanceTimersByTime(minutes * minute - 1);
    expect(claimants.queueFor(["liar"])).toBeUndefined();
    vi.advanceTimersByTime(1);
    expect(claimants.queueFor(["liar"])).toBe("spare");
  }
  vi.advanceTimersByTime(61 * minute);
  await claimants.judge(["owl"], async () => true);
  expect(claimants.queueFor(["liar"])).toBe("verdicts");
});
