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

test("an error that comes again and again is told once, and then counted", () => {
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

test("matches that fail together are named up to a limit, and why they fail once", () => {
  const error = new TypeError("fetch failed", { cause: new Error("certificate has expired") });
  for (let turn = 0; turn < 2; turn++) {
    for (let game = 0; game < 30; game++) log.error("match not judged", { game }, error);
  }
  vi.advanceTimersByTime(60_000);
  const told = lines.join("\n");
  expect(told.match(/game=\d+/g)).toEqual(Array.from({ length: 20 }, (_, game) => `game=${game}`));
  expect(told.match(/certificate has expired/g)).toHaveLength(1);
  expect(told).toContain("again=40");
});
