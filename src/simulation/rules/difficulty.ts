import { Difficulty } from "../../protocol/vocabulary";
import { assertNever } from "../basics/assertNever";

/** The value for a difficulty out of four, from Easy to Impossible. */
export function byDifficulty(
  difficulty: Difficulty,
  [easy, medium, hard, impossible]: readonly [number, number, number, number],
): number {
  switch (difficulty) {
    case Difficulty.Easy:
      return easy;
    case Difficulty.Medium:
      return medium;
    case Difficulty.Hard:
      return hard;
    case Difficulty.Impossible:
      return impossible;
    default:
      return assertNever(difficulty);
  }
}

export function isHardOrImpossible(difficulty: Difficulty): boolean {
  return difficulty === Difficulty.Hard || difficulty === Difficulty.Impossible;
}
