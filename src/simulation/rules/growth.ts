import { PlayerType, UnitType } from "../../protocol/vocabulary";
import { pow } from "../basics/exactMath";
import type { Player } from "../model/Player";
import type { Config } from "./Config";
import { byDifficulty } from "./difficulty";

export function startManpower(rules: Config, type: PlayerType): number {
  if (type === PlayerType.Bot) return 10_000;
  if (type === PlayerType.Nation) {
    return byDifficulty(rules.gameConfig().difficulty, [12_500, 18_750, 25_000, 31_250]);
  }
  return rules.infiniteTroops() ? 1_000_000 : 25_000;
}

export function maxTroops(rules: Config, player: Player): number {
  const type = player.type();
  if (type === PlayerType.Human && rules.infiniteTroops()) return 1_000_000_000;
  const cap =
    2 * (pow(player.numTilesOwned(), 0.6) * 1000 + 50_000) +
    player.unitCount(UnitType.City) * rules.cityTroopIncrease();
  if (type === PlayerType.Bot) return cap / 3;
  if (type === PlayerType.Human) return cap;
  return cap * byDifficulty(rules.gameConfig().difficulty, [0.5, 0.75, 1, 1.25]);
}

/** Slows down towards the cap. Whoever is above it falls back to it at once. */
export function troopIncreaseRate(rules: Config, player: Player): number {
  const cap = maxTroops(rules, player);
  const troops = player.troops();
  let increase = 10 + pow(troops, 0.73) / 4;
  increase *= 1 - troops / cap;
  if (player.type() === PlayerType.Bot) {
    increase *= 0.6;
  } else if (player.type() === PlayerType.Nation) {
    increase *= byDifficulty(rules.gameConfig().difficulty, [0.9, 0.95, 1, 1.05]);
  }
  return Math.min(troops + increase, cap) - troops;
}
