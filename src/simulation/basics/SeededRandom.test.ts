/*
 * Tests that the generator repeats its values, spreads them evenly and uses a fixed number of
 * draws per method. The draw counts matter because one draw more or less would change all later
 * values.
 */
import { expect, test } from "vitest";
import { SeededRandom } from "./SeededRandom";

test("equal seeds give equal values, including seeds above 32 bits", () => {
  const draw = (seed: number) => {
    const random = new SeededRandom(seed);
    return [random.next(), random.next(), random.next()];
  };
  // Both seeds have the same lower 32 bits, so they differ only if the upper part is used too.
  expect(draw(2 ** 32 + 5)).toEqual(draw(2 ** 32 + 5));
  expect(draw(2 ** 32 + 5)).not.toEqual(draw(5));
});

test("the first values of consecutive seeds are spread evenly", () => {
  // Nuclear blasts use the tick as their seed, so players would see a pattern on the map.
  const counts = new Array<number>(100).fill(0);
  for (let seed = 0; seed < 100_000; seed++) {
    const random = new SeededRandom(seed);
    // The first two draws form a cell number: 3 and 7 count in cell 37. With 100,000 seeds, each
    // of the 100 cells should get about 1000.
    counts[random.nextInt(0, 10) * 10 + random.nextInt(0, 10)]++;
  }
  const chiSquared = counts.reduce((sum, count) => sum + (count - 1000) ** 2 / 1000, 0);
  // An even spread gives about 99 for 100 cells. The seeds are fixed, so the result is the same in
  // each run.
  expect(chiSquared).toBeLessThan(150);
});

const list = ["a", "b", "c", "d", "e"];

test.each<[string, number, (random: SeededRandom) => unknown]>([
  ["nextInt of an empty range", 1, (random) => random.nextInt(5, 5)],
  ["nextFloat", 1, (random) => random.nextFloat(0, 9)],
  ["nextID", 1, (random) => random.nextID()],
  ["chance", 1, (random) => random.chance(1)],
  ["randElement", 1, (random) => random.randElement(list)],
  ["randFromSet", 1, (random) => random.randFromSet(new Set(list))],
  ["shuffleArray", 4, (random) => random.shuffleArray(list)],
  ["shuffleArray of nothing", 0, (random) => random.shuffleArray([])],
])("%s draws %i times", (_, draws, use) => {
  const random = new SeededRandom(11);
  const reference = new SeededRandom(11);
  use(random);
  for (let i = 0; i < draws; i++) reference.next();
  // Equal states prove that `use` drew exactly as often as the plain `next` calls.
  expect(random.state()).toEqual(reference.state());
});

test("picks elements of lists and sets", () => {
  const random = new SeededRandom(2);
  const twin = new SeededRandom(2);
  const set = new Set(list);
  for (let i = 0; i < 50; i++) expect(random.randFromSet(set)).toBe(twin.randElement(list));

  const shuffled = random.shuffleArray(list);
  // Equal after sorting, so no element was lost or doubled. The next check shows that the input
  // list kept its order.
  expect([...shuffled].sort()).toEqual(list);
  expect(list.join("")).toBe("abcde");
  for (let i = 0; i < 2000; i++) expect(random.nextID()).toMatch(/^[0-9a-z]{8}$/);

  expect(() => random.randElement([])).toThrow("array must not be empty");
  expect(() => random.randFromSet(new Set())).toThrow("set must not be empty");
});
