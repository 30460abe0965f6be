import { fnv1a } from "../textHash";
import type { Turn } from "./intents";

/**
 * Guards a stretch of turns that a returning client receives. Both sides hash
 * their own JSON, so both must take the turns from `TurnSchema`, which fixes
 * the order of the fields.
 */
export function turnsChecksum(turns: readonly Turn[]): string {
  return turnsTextChecksum(JSON.stringify(turns));
}

/** For a list that is JSON already. */
export function turnsTextChecksum(turns: string): string {
  return fnv1a(turns).toString(16).padStart(8, "0");
}
