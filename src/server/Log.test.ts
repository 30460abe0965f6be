/*
 * Tests `Log` with fake timers and a writer that collects its lines in an array, so a test can log
 * a burst of errors, let the repeat time pass and check the output.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { Log } from "./Log";

let lines: string[];
let log: Log;

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  lines = [];
  log = new Log((line) => lines.push(line));
});

test("an error that repeats is logged once, and then counted", () => {
  const errors = ["full", "full", "away", "full"].map((text) => new Error(text));
  for (const error of errors) log.error("turns not stored", { game: "one" }, error);
  // Runs the timer that writes the count and forgets the error, so the next "full" is described
  // again.
  vi.advanceTimersByTime(60_000);
  log.error("turns not stored", { game: "two" }, errors[0]);

  // Drops the stack, the time and the level, which vary or add nothing here.
  const logged = lines.map((line) => line.split("\n")[0].replace(/^\S+ error /, ""));
  expect(logged).toEqual([
    "turns not stored game=one",
    "Error: full",
    "turns not stored game=one",
    "Error: away",
    "turns not stored repeats=2",
    "turns not stored game=two",
    "Error: full",
  ]);
});

test("matches with the same error get one line each up to a limit, and the error is described once", () => {
  const error = new TypeError("fetch failed", { cause: new Error("certificate has expired") });
  for (let turn = 0; turn < 2; turn++) {
    for (let game = 0; game < 30; game++) log.error("replay failed", { game }, error);
  }
  vi.advanceTimersByTime(60_000);
  const logged = lines.join("\n");
  expect(logged.match(/game=\d+/g)).toEqual(
    Array.from({ length: 20 }, (_, game) => `game=${game}`),
  );
  expect(logged.match(/certificate has expired/g)).toHaveLength(1);
  // 2 turns of 30 games are 60 calls: 20 are written and 40 counted.
  expect(logged).toContain("repeats=40");
});
