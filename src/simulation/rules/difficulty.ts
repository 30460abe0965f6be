/*
 * Turns a difficulty into a number or a yes-or-no answer, so that other rules can list their four
 * values in one line.
 */
import { Difficulty } from "../../protocol/vocabulary";
import { assertNever } from "../basics/assertNever";

/** Picks the value of a difficulty. `values` go from Easy to Impossible. */
export function byDifficulty(
  difficulty: Difficulty,
  values: readonly [number, number, number, number],
): number {
  switch (difficulty) {
    case Difficulty.Easy:
      return values[0];
    case Difficulty.Medium:
      return values[1];
    case Difficulty.Hard:
      return values[2];
    case Difficulty.Impossible:
      return values[3];
    default:
      // With a case for each difficulty, nothing is left here, so a new difficulty without a case
      // fails the type check.
      return assertNever(difficulty);
  }
}

export function isHardOrImpossible(difficulty: Difficulty): boolean {
  return difficulty === Difficulty.Hard || difficulty === Difficulty.Impossible;
}
