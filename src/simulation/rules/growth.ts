import { PlayerType } from "../../protocol/vocabulary";
import { pow } from "../basics/exactMath";
import type { Config } from "./Config";
import { byDifficulty } from "./difficulty";

/** What growth depends on. The page knows as much of a player, and shows the same figures. */
export interface TroopOwner {
  type(): PlayerType;
  numTilesOwned(): number;
  /** At home. */
  troops(): number;
  /** Those who will come home from attacks that were called off. */
  returningTroops(): number;
  /** Those under construction included. */
  cityLevels(): number;
}

export function startManpower(rules: Config, type: PlayerType): number {
  if (type === PlayerType.Bot) return 10_000;
  if (type === PlayerType.Nation) {
    return byDifficulty(rules.gameConfig().difficulty, [12_500, 18_750, 25_000, 31_250]);
  }
  return rules.infiniteTroops() ? 1_000_000 : 25_000;
}

export function maxTroops(rules: Config, player: TroopOwner): number {
  const type = player.type();
  if (type === PlayerType.Human && rules.infiniteTroops()) return 1_000_000_000;
  const cap =
    2 * (pow(player.numTilesOwned(), 0.6) * 1000 + 50_000) +
    player.cityLevels() * rules.cityTroopIncrease();
  if (type === PlayerType.Bot) return cap / 3;
  if (type === PlayerType.Human) return cap;
  return cap * byDifficulty(rules.gameConfig().difficulty, [0.5, 0.75, 1, 1.25]);
}

/**
 * Slows down towards the cap. Whoever is above it falls back to it at once, and no troops
 * escape that by being called back again and again.
 */
export function troopIncreaseRate(rules: Config, player: TroopOwner): number {
  const cap = maxTroops(rules, player);
  const troops = player.troops() + player.returningTroops();
  let increase = 10 + pow(troops, 0.73) / 4;
  increase *= 1 - troops / cap;
  if (player.type() === PlayerType.Bot) {
    increase *= 0.6;
  } else if (player.type() === PlayerType.Nation) {
    increase *= byDifficulty(rules.gameConfig().difficulty, [0.9, 0.95, 1, 1.05]);
  }
  return Math.min(troops + increase, cap) - troops;
}
