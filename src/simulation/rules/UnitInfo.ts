import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** The rules of one unit type. Durations are in ticks. */
export interface UnitInfo {
  /** The price of the next unit of this type for that player. */
  cost(game: Game, player: Player): bigint;
  /** Absent when the type has no health. */
  maxHealth?: number;
  /** Of one hit. */
  damage?: number;
  constructionDuration?: number;
  /** An existing unit can gain a level in place of a new one. */
  upgradable?: boolean;
}
