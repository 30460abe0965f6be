import type { PublicGameType } from "../../protocol/lobby/tiers";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { PlayerStatsRecord } from "../../protocol/match/playerStats";

/** A match of which it is known who has won. */
export interface DecidedMatch {
  gameID: string;
  publicGameType?: PublicGameType;
  config: GameConfig;
  /** By their persistent ids. */
  players: readonly PlayerResult[];
}

interface PlayerResult {
  playerId: string;
  hasWon: boolean;
  /** For the second and the third, when they are still there. */
  place?: number;
  stats?: PlayerStatsRecord;
  /** Of the player's life. */
  lastTick?: number;
}

/** Can hear of the same match again, when it ends or after a restart. */
export type OnDecided = (match: DecidedMatch) => Promise<void>;
