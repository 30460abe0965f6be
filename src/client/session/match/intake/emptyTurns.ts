import type { Turn } from "../../../../protocol/match/intents";

const maxRange = 5;

export function emptyTurn(turnNumber: number): Turn {
  return { turnNumber, intents: [] };
}

/** The server sums up a few quiet turns; more of them at once can only be a mistake. */
export function isValidNoopTurnRange(start: number, end: number, max = maxRange): boolean {
  const areCounts = Number.isSafeInteger(start) && Number.isSafeInteger(end);
  return areCounts && start >= 0 && start <= end && end - start < max;
}

/** Both ends included. Empty for an invalid range. */
export function expandNoopTurnRange(start: number, end: number): Turn[] {
  if (!isValidNoopTurnRange(start, end)) return [];
  return Array.from({ length: end - start + 1 }, (_, i) => emptyTurn(start + i));
}
