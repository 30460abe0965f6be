import { expect, onTestFinished, test, vi } from "vitest";
import { Log } from "./Log";

test("an error that comes again and again is told once, and then counted", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const lines: string[] = [];
  const log = new Log((line) => lines.push(line));
  const errors = ["full", "full", "away", "full"].map((text) => new Error(text));
  for (const error of errors) log.error("turns not written", { game: "one" }, error);
  vi.advanceTimersByTime(60_000);
  log.error("turns not written", { game: "two" }, errors[0]);

  const told = lines.map((line) => line.split("\n")[0].replace(/^\S+ error /, ""));
  expect(told).toEqual([
    "turns not written game=one",
    "Error: full",
    "turns not written game=one",
    "Error: away",
    "turns not written again=2",
    "turns not written game=two",
    "Error: full",
  ]);
});
