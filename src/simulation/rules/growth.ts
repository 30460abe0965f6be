import { PlayerType } from "../../protocol/vocabulary";
import { pow } from "../basics/exactMath";
import type { Config } from "./Config";
import { byDifficulty } from "./difficulty";

/** The data that growth depends on. The page has it too, and so can show the same numbers. */
export interface TroopOwner {
  type(): PlayerType;
  numTilesOwned(): number;
  /** Without troops in attacks and boats. */
  troops(): number;
  /** The troops that will survive the retreats now going on. */
  returningTroops(): number;
  /** The sum of the levels of all cities, including cities under construction. */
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
  const max =
    2 * (pow(player.numTilesOwned(), 0.6) * 1000 + 50_000) +
    player.cityLevels() * rules.cityTroopIncrease();
  if (type === PlayerType.Bot) return max / 3;
  if (type === PlayerType.Human) return max;
  return max * byDifficulty(rules.gameConfig().difficulty, [0.5, 0.75, 1, 1.25]);
}

/**
 * The change in troops per tick. Troops above the maximum are lost at once. Returning troops count
 * too, so that a player can't save them by repeated retreats.
 */
export function troopIncreaseRate(rules: Config, player: TroopOwner): number {
  const max = maxTroops(rules, player);
  const troops = player.troops() + player.returningTroops();
  let increase = 10 + pow(troops, 0.73) / 4;
  increase *= 1 - troops / max;
  if (player.type() === PlayerType.Bot) {
    increase *= 0.6;
  } else if (player.type() === PlayerType.Nation) {
    increase *= byDifficulty(rules.gameConfig().difficulty, [0.9, 0.95, 1, 1.05]);
  }
  return Math.min(troops + increase, max) - troops;
}
