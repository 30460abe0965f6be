/*
 * Checks the waiting ticks that `planSalvo` gives to missiles with known flight times.
 */
import { expect, it } from "vitest";
import { planSalvo } from "./samSalvo";

const open = (flightTicks: number) => ({ flightTicks, canBeIntercepted: false });
const watched = (flightTicks: number) => ({ flightTicks, canBeIntercepted: true });

// For two bombs the window of 37 gives an interval of floor(37 / 2) = 18. Flights of 50 and 60
// ticks should end at 50 and 68, so the second waits 8.
it.each([
  ["two bombs 18 ticks apart", 2, [open(50), open(60)], [0, 8]],
  ["the second flies longer, so it need not wait", 2, [open(50), open(80)], [0, 0]],
  ["too far apart to arrive together", 2, [open(50), open(88)], null],
  [
    "a bomb that will be shot down is fired, too, if its silo fires first",
    2,
    [open(50), watched(9), open(50)],
    [0, 0, 18],
  ],
  ["too few bombs arrive", 2, [open(50), watched(50)], null],
  [
    "uses the largest group with similar flight times",
    2,
    [open(200), open(10), open(190), open(180)],
    [0, 0, 18],
  ],
  ["fires no more than needed", 1, [open(70), open(60)], [0]],
] as const)("plans a salvo: %s", (_, bombs, slots, delays) => {
  expect(planSalvo(slots, bombs, 37)).toEqual(delays);
});
