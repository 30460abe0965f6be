import type { GameConfig } from "../match/gameConfig";
import { Difficulty, GameMode, GameType, HumansVsNations } from "../vocabulary";

/** The price of a nation in entry fees, by the nation's difficulty. */
const priceFactors: Readonly<Record<Difficulty, number>> = {
  [Difficulty.Easy]: 2,
  [Difficulty.Medium]: 5,
  [Difficulty.Hard]: 10,
  [Difficulty.Impossible]: 50,
};

/** The price in coins for which a dead player can take over a nation. */
export function takeoverPrice(entryFee: number, difficulty: Difficulty): number {
  return entryFee * (priceFactors[difficulty] ?? priceFactors[Difficulty.Medium]);
}

/** Whether this is a paid public free-for-all, where dead players can buy a nation. */
export function isPaidFfaLobby(config: GameConfig): boolean {
  return (
    config.gameType === GameType.Public &&
    (config.entryFee ?? 0) > 0 &&
    config.gameMode === GameMode.FFA &&
    config.playerTeams !== HumansVsNations &&
    config.nations !== "disabled" &&
    (config.guaranteedWinnerNetPrize ?? null) === null
  );
}
