import type { Turn } from "../../../../protocol/match/intents";

const maxRange = 5;

export function emptyTurn(turnNumber: number): Turn {
  return { turnNumber, intents: [] };
}

/** The server combines only a few empty turns. A longer range is an error. */
export function isValidNoopTurnRange(start: number, end: number, max = maxRange): boolean {
  const areCounts = Number.isSafeInteger(start) && Number.isSafeInteger(end);
  return areCounts && start >= 0 && start <= end && end - start < max;
}

/** Includes both ends. Returns no turns for an invalid range. */
export function expandNoopTurnRange(start: number, end: number): Turn[] {
  if (!isValidNoopTurnRange(start, end)) return [];
  return Array.from({ length: end - start + 1 }, (_, i) => emptyTurn(start + i));
}
