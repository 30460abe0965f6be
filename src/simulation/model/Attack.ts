import type { Cell } from "../board/Cell";
import type { TileRef } from "../board/GameMap";
import type { Player } from "./Player";
import type { TerraNullius } from "./TerraNullius";

/** The tiles that an attack can take next. */
export type FrontTiles = Iterable<TileRef> & { readonly size: number };

/** One land attack: its troops, its front and whether it is on its way home. */
export interface Attack {
  id(): string;
  attacker(): Player;
  target(): Player | TerraNullius;
  /** Where a landing began; null along the whole shared border. */
  sourceTile(): TileRef | null;
  startTick(): number;
  troops(): number;
  setTroops(troops: number): void;
  isActive(): boolean;
  delete(): void;
  /** A retreat was ordered. */
  retreating(): boolean;
  orderRetreat(): void;
  /** The retreat is done: the troops may go home. */
  retreated(): boolean;
  executeRetreat(): void;
  borderSize(): number;
  /** The middle of the front, with fractions. */
  averagePosition(): Cell | null;
}
