import { type GameConfig, MAX_COMPUTER_PLAYERS } from "../../../protocol/match/gameConfig";

const COMPACT_MAP_BOTS = 100;

/** The value in a game configuration, which has no 0 for the number of nations. */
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

/** Changes the default number with the size of the map. A number that the player chose stays. */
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
