import { expect, it } from "vitest";
import { planSalvo } from "./samSalvo";

const open = (flightTicks: number) => ({ flightTicks, canBeIntercepted: false });
const watched = (flightTicks: number) => ({ flightTicks, canBeIntercepted: true });

it.each([
  ["two bombs 18 ticks apart", 2, [open(50), open(60)], [0, 8]],
  ["the later one flies longer anyway", 2, [open(50), open(80)], [0, 0]],
  ["too far apart to arrive together", 2, [open(50), open(88)], null],
  [
    "the one shot down on its way goes too, since its silo fires first",
    2,
    [open(50), watched(9), open(50)],
    [0, 0, 18],
  ],
  ["too many are shot down", 2, [open(50), watched(50)], null],
  ["the largest group", 2, [open(200), open(10), open(190), open(180)], [0, 0, 18]],
  ["no more than needed", 1, [open(70), open(60)], [0]],
] as const)("plans a salvo: %s", (_, bombs, slots, delays) => {
  expect(planSalvo(slots, bombs, 37)).toEqual(delays);
});
