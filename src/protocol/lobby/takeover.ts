import type { GameConfig } from "../match/gameConfig";
import { Difficulty, GameMode, GameType, HumansVsNations } from "../vocabulary";

/** By how much a nation costs more than the entry, the better it plays. */
const priceFactors: Readonly<Record<Difficulty, number>> = {
  [Difficulty.Easy]: 2,
  [Difficulty.Medium]: 5,
  [Difficulty.Hard]: 10,
  [Difficulty.Impossible]: 50,
};

/** What a player who is dead pays to go on in the place of a nation, in coins. */
export function takeoverPrice(entryFee: number, difficulty: Difficulty): number {
  return entryFee * (priceFactors[difficulty] ?? priceFactors[Difficulty.Medium]);
}

/** A paid lobby for everybody. It has a nation for each human, and sells them to players who are dead. */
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
