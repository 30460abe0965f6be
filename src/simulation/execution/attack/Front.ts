import { TerrainType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { GameMap, TileRef } from "../../board/GameMap";
import { TileBag } from "../../board/TileBag";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import { TilePriorityQueue } from "./TilePriorityQueue";

/** Of a tick, in which the queue counts. */
const QUARTERS = 4;

/**
 * The tiles that an attack can take next. Those that lie between many tiles of the
 * attacker go first, and so do flat ones and those that have waited long.
 */
export class Front {
  /** Each of them once. */
  readonly border = new TileBag();
  private readonly queue = new TilePriorityQueue();
  private readonly map: GameMap;
  private readonly attackerID: number;
  private readonly targetID: number;
  private readonly around = new Uint32Array(4);

  constructor(
    private readonly game: Game,
    attacker: Player,
    target: Player | TerraNullius,
    private readonly random: SeededRandom,
  ) {
    this.map = game.map();
    this.attackerID = attacker.smallID();
    this.targetID = target.smallID();
  }

  /** Queues what the target owns beside a tile. */
  advanceFrom(tile: TileRef): void {
    const { map, around } = this;
    const now = QUARTERS * this.game.ticks();
    const n = map.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) {
      const next = around[i];
      if (!this.belongsToTarget(next)) continue;
      this.border.add(next);
      this.queue.enqueue(next, now + this.effort(next));
    }
  }

  /** Takes the next tile out of the queue. Null when the attack has nowhere to go. */
  nextTile(): TileRef | null {
    while (this.queue.size() > 0) {
      const tile = this.queue.dequeue();
      this.border.delete(tile);
      // Since it was queued, the tile may have changed hands or sunk, or the attacker fallen back.
      if (this.belongsToTarget(tile) && this.map.countBeside(tile, this.attackerID) > 0)
        return tile;
    }
    return null;
  }

  private belongsToTarget(tile: TileRef): boolean {
    return this.map.ownerID(tile) === this.targetID && this.map.isLand(tile);
  }

  /** In quarters of a tick, and so a whole number. */
  private effort(tile: TileRef): number {
    const { map, attackerID } = this;
    const chance = this.random.nextInt(0, 7);
    return (chance + 10) * (roughness(map, tile) - 2 * map.countBeside(tile, attackerID));
  }
}

function roughness(map: GameMap, tile: TileRef): number {
  const terrain = map.terrainType(tile);
  if (terrain === TerrainType.Plains) return 6;
  return terrain === TerrainType.Highland ? 7 : 8;
}
