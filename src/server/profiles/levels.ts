/*
 * Defines how much experience matches and victories give, and converts a total into a level and
 * the distance to the next one.
 */
import { Difficulty } from "../../protocol/vocabulary";

export const experience = {
  match: 20,
  victory: 100,
  soloVictory: {
    [Difficulty.Easy]: 20,
    [Difficulty.Medium]: 40,
    [Difficulty.Hard]: 80,
    [Difficulty.Impossible]: 160,
  },
} as const;

export interface Progress {
  level: number;
  xp: number;
  xpToNextLevel: number;
}

/** A level begins at 100 × (level - 1)² experience points. */
export function progressOf(xp: number): Progress {
  // For 1220 points, √12.2 is about 3.5, so the level is 4. Level 5 begins at 1600, which leaves
  // 380.
  const level = Math.floor(Math.sqrt(xp / 100)) + 1;
  return { level, xp, xpToNextLevel: 100 * level ** 2 - xp };
}
