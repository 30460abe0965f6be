import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** The rules of one unit type. Durations are in ticks. */
export interface UnitInfo {
  /** The price that the player pays for the next unit of this type. */
  cost(game: Game, player: Player): bigint;
  /** Undefined for types without health. */
  maxHealth?: number;
  /** The health that a target loses with one hit. */
  damage?: number;
  constructionDuration?: number;
  /** Whether players can raise the level of a finished unit. */
  upgradable?: boolean;
}
