import { fnv1a } from "../textHash";
import type { Turn } from "./intents";

/**
 * Protects turns that a returning client receives. Client and server hash their own JSON, so both
 * need turns from `TurnSchema`, which fixes the order of the fields.
 */
export function turnsChecksum(turns: readonly Turn[]): string {
  return turnsTextChecksum(JSON.stringify(turns));
}

/** The same checksum for turns that are JSON text already. */
export function turnsTextChecksum(turns: string): string {
  return fnv1a(turns).toString(16).padStart(8, "0");
}
