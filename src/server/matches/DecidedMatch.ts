import type { PublicGameType } from "../../protocol/lobby/tiers";
import type { GameConfig } from "../../protocol/match/gameConfig";

/** A match of which it is known who has won. */
export interface DecidedMatch {
  gameID: string;
  publicGameType?: PublicGameType;
  config: GameConfig;
  /** By their persistent ids. */
  players: readonly { playerId: string; hasWon: boolean }[];
}

/** Can hear of the same match again, when it ends or after a restart. */
export type OnDecided = (match: DecidedMatch) => Promise<void>;
