import type { PublicGameType } from "../../protocol/lobby/tiers";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { PlayerStatsRecord } from "../../protocol/match/playerStats";

/** A match whose winner is known. */
export interface DecidedMatch {
  gameID: string;
  publicGameType?: PublicGameType;
  config: GameConfig;
  players: readonly PlayerResult[];
}

interface PlayerResult {
  /** The persistent id. */
  playerId: string;
  hasWon: boolean;
  /** 1 to 3, by land. Undefined for players who had left. */
  place?: number;
  stats?: PlayerStatsRecord;
  /** When the player died or the match ended. */
  lastTick?: number;
}

/** Can be called twice for a match: at its end or after a restart. */
export type OnDecided = (match: DecidedMatch) => Promise<void>;
