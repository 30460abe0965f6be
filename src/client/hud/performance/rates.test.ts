import { expect, it } from "vitest";
import { FrameRates, TickRates } from "./rates";

it("counts pictures from the second one on, and whole seconds for the average", () => {
  const rates = new FrameRates();
  rates.record(5000);
  expect(rates).toMatchObject({ currentFPS: 0, frameTime: 0, averageFPS: 0 });
  for (let frame = 1; frame <= 50; frame++) rates.record(5000 + frame * 20);
  expect(rates).toMatchObject({ currentFPS: 50, frameTime: 20, averageFPS: 50 });
});

it("counts the ticks of the last second and of the last minute, for hours", () => {
  const rates = new TickRates();
  // A replay at full speed, then a match at its own pace.
  for (let now = 10; now <= 90_000; now += 10) rates.record(now);
  expect(rates).toMatchObject({ currentTPS: 101, averageTPS: 100 });
  for (let now = 90_100; now <= 160_000; now += 100) rates.record(now);
  expect(rates).toMatchObject({ currentTPS: 11, averageTPS: 10 });
});
