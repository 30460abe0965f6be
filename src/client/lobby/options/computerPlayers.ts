import { type GameConfig, MAX_COMPUTER_PLAYERS } from "../../../protocol/match/gameConfig";

const COMPACT_MAP_BOTS = 100;

/** What a game configuration says for a count of nations, which it cannot say as 0. */
export function nationsToConfigValue(count: number, defaultCount: number): GameConfig["nations"] {
  if (count === 0) return "disabled";
  return count === defaultCount ? "default" : count;
}

export function nationsFromConfigValue(value: GameConfig["nations"], defaultCount: number): number {
  if (value === "disabled") return 0;
  return value === "default" ? defaultCount : value;
}

/** A compact map has a quarter of the land. */
export function compactNationCount(defaultCount: number): number {
  return Math.floor(Math.max(0, defaultCount) * 0.25);
}

/** Follows the switch to another size of the map, unless the player chose a number of their own. */
export function botsForCompactMap(bots: number, compact: boolean): number {
  const [before, after] = compact
    ? [MAX_COMPUTER_PLAYERS, COMPACT_MAP_BOTS]
    : [COMPACT_MAP_BOTS, MAX_COMPUTER_PLAYERS];
  return bots === before ? after : bots;
}

export function nationsForCompactMap(
  nations: number,
  defaultCount: number,
  compact: boolean,
): number {
  const compactCount = compactNationCount(defaultCount);
  const [before, after] = compact ? [defaultCount, compactCount] : [compactCount, defaultCount];
  return nations === before ? after : nations;
}
