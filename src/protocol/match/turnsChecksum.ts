import { fnv1a } from "../textHash";
import type { Turn } from "./intents";

/**
 * Guards a stretch of turns that a returning client receives. Both sides hash
 * their own JSON, so both must take the turns from `TurnSchema`, which fixes
 * the order of the fields.
 */
export function turnsChecksum(turns: readonly Turn[]): string {
  return fnv1a(JSON.stringify(turns)).toString(16).padStart(8, "0");
}
