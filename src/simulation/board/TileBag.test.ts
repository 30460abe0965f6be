/*
 * Applies the same random adds and deletes to a `TileBag` and a native set, comparing their sizes
 * after each step and their contents at the end.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { TileBag } from "./TileBag";

it("holds the same tiles as a native set while it grows and shrinks", () => {
  const random = new SeededRandom(1);
  const bag = new TileBag();
  const expected = new Set<number>();
  for (let i = 0; i < 20_000; i++) {
    const tile = random.nextInt(0, 600);
    const isAdded = random.chance(2);
    if (isAdded) bag.add(tile);
    else bag.delete(tile);
    if (isAdded) expected.add(tile);
    else expected.delete(tile);
    expect(bag.size).toBe(expected.size);
  }
  // Both sides are sorted because a bag yields its tiles in slot order, not in insertion order.
  expect([...bag].sort()).toEqual([...expected].sort());
});
