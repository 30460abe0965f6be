/*
 * Checks the generated names of nations, their plurals and the names that replace those of humans.
 */
import { expect, it } from "vitest";
import { PlayerType } from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import {
  anonymousHumanName,
  generateNationName,
  generateUniqueNationName,
  pluralizeNoun,
} from "./playerNames";

/**
 * Returns the given draws in order, then 0. It ignores any range, so a draw must be a valid
 * position in the list.
 */
class FakeRandom extends SeededRandom {
  constructor(private readonly draws: number[]) {
    super(0);
  }

  override nextInt(): number {
    return this.draws.shift() ?? 0;
  }
}

// The numbers are positions in the word lists, counted from 0. They must change if entries move.
it.each([
  ["Galactic Pickle Empire", 78, 40],
  ["Republic of Turtles", 17, 14],
  ["The Penguins are SPIES", 63, 65],
  ["The Snail Matrix", 113, 0],
])("builds %s from a template and a noun", (name, template, noun) => {
  expect(generateNationName(new FakeRandom([template, noun]))).toBe(name);
});

it("adds a number to the name if all names are taken", () => {
  const taken = new Set<string>();
  // Every name without a number at its end counts as taken, so all attempts fail. The same seed
  // then gives the same base name twice, and only the number differs.
  const everyName = { has: (name: string) => !/ \d+$/.test(name) || taken.has(name) };
  const first = generateUniqueNationName(new SeededRandom(1), everyName);
  taken.add(first);
  const second = generateUniqueNationName(new SeededRandom(1), everyName);
  expect([first, second]).toEqual([first, first.replace(/1$/, "2")]);
});

it.each([
  ["Boy", "Boys"],
  ["Spy", "Spies"],
  ["Box", "Boxes"],
  ["Sandwich", "Sandwiches"],
  ["Potato", "Potatoes"],
  ["Cod", "Cods"],
])("the plural of %s is %s", (one, many) => {
  expect(pluralizeNoun(one)).toBe(many);
});

// The expected words depend on the order and the length of both word lists.
it("replaces the name of a human, always in the same way", () => {
  expect(anonymousHumanName("Bob", PlayerType.Human)).toBe("👤 Canaanite Province");
  expect(anonymousHumanName("", PlayerType.Human)).toBe("👤 Akkadian Empire");
  expect(anonymousHumanName("Bob", PlayerType.Nation)).toBeNull();
});
