import type { Cell } from "../board/Cell";
import type { TileRef } from "../board/GameMap";
import type { Player } from "./Player";
import type { TerraNullius } from "./TerraNullius";

/** The tiles that an attack can take next. */
export type FrontTiles = Iterable<TileRef> & { readonly size: number };

/** An attack over land. */
export interface Attack {
  id(): string;
  attacker(): Player;
  target(): Player | TerraNullius;
  /** The tile where a boat landed the troops. Null for attacks along the whole shared border. */
  sourceTile(): TileRef | null;
  startTick(): number;
  troops(): number;
  setTroops(troops: number): void;
  isActive(): boolean;
  delete(): void;
  /** Whether a retreat was ordered. */
  retreating(): boolean;
  orderRetreat(): void;
  /** Whether the retreat time is over, so that the attack can return its troops. */
  retreated(): boolean;
  executeRetreat(): void;
  borderSize(): number;
  /** The centre of the front, not rounded, or else the landing tile. */
  averagePosition(): Cell | null;
}
