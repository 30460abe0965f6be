/*
 * Checks the exact words of a grid plan followed by a train plan.
 */
import { expect, it } from "vitest";
import { packMotionPlans } from "./packMotionPlans";

it("packs plans one after the other", () => {
  const packed = packMotionPlans([
    { kind: "grid", unitId: 5, planId: 2, startTick: 90, ticksPerStep: 3, path: [10, 11, 12] },
    {
      kind: "train",
      engineUnitId: 6,
      carUnitIds: [7, 8],
      planId: 1,
      startTick: 91,
      speed: 2,
      spacing: 4,
      path: Uint32Array.of(20, 21, 22, 23),
    },
  ]);
  // The lengths include their own headers: 7 + 3 = 10 and 9 + 2 + 4 = 15.
  expect([...packed]).toEqual([
    ...[2],
    ...[1, 10, 5, 2, 90, 3, 3, 10, 11, 12],
    ...[2, 15, 6, 1, 91, 2, 4, 2, 4, 7, 8, 20, 21, 22, 23],
  ]);
});
