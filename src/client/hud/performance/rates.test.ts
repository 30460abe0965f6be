/*
 * Checks the rates with made-up time stamps, so that no real clock is involved.
 */
import { expect, it } from "vitest";
import { FrameRates, TickRates } from "./rates";

it("measures from the second frame on, and averages over whole seconds", () => {
  const rates = new FrameRates();
  rates.record(5000);
  expect(rates).toMatchObject({ currentFPS: 0, frameTime: 0, averageFPS: 0 });
  // Frame 50 falls at 6000, exactly 1000 ms after the first, which completes a second.
  for (let frame = 1; frame <= 50; frame++) rates.record(5000 + frame * 20);
  expect(rates).toMatchObject({ currentFPS: 50, frameTime: 20, averageFPS: 50 });
});

it("counts the ticks of the last second and of the last minute", () => {
  const rates = new TickRates();
  // 100 ticks per second, as in a fast replay, then 10 as in a match.
  for (let now = 10; now <= 90_000; now += 10) rates.record(now);
  // Both ends count: 89,000 to 90,000 in steps of 10 makes 101 stamps.
  expect(rates).toMatchObject({ currentTPS: 101, averageTPS: 100 });
  for (let now = 90_100; now <= 160_000; now += 100) rates.record(now);
  expect(rates).toMatchObject({ currentTPS: 11, averageTPS: 10 });
});
