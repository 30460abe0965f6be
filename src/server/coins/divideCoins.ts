import { computeNetPrize } from "../../protocol/lobby/tiers";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { CoinEntry } from "./Ledger";
import type { Stake } from "./Pot";

/** Players are given by their persistent ids. */
export interface Verdict {
  /** Empty when a nation has won. */
  winners: readonly string[];
  /** Players who have received the nation that they paid for. */
  tookOver: readonly string[];
}

/** The coins that players receive at the end of a match. The house keeps the rest. */
export function divideCoins(
  config: GameConfig,
  stakes: readonly Stake[],
  { winners, tookOver }: Verdict,
): CoinEntry[] {
  const fees = stakes.filter(({ purpose }) => purpose === "entry fee");
  const prize = computeNetPrize({
    fixedNetPrize: config.guaranteedWinnerNetPrize,
    entryFee: config.entryFee ?? 0,
    eligibleEntrants: fees.length,
    housePrizePoolBonus: config.housePrizePoolBonus,
  });
  const winning = fees.filter(({ playerId }) => winners.includes(playerId));
  const share = Math.floor((prize ?? 0) / winning.length);
  const refused = stakes.filter(
    ({ purpose, playerId }) => purpose === "takeover" && !tookOver.includes(playerId),
  );
  return [
    ...refused.map(({ playerId, purpose, coins }) => ({ playerId, purpose, amount: coins })),
    ...winning.map(({ playerId }) => ({ playerId, amount: share, purpose: "prize" as const })),
  ];
}
