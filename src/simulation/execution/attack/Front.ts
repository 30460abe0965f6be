import { TerrainType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { GameMap, TileRef } from "../../board/GameMap";
import { TileBag } from "../../board/TileBag";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import { TilePriorityQueue } from "./TilePriorityQueue";

/** The queue needs whole numbers, so priorities are times in quarters of a tick. */
const QUARTERS_PER_TICK = 4;

/**
 * The tiles that an attack can take next. Tiles next to many tiles of the attacker come first, and
 * so do flat tiles and those that have waited long.
 */
export class Front {
  /** Holds every tile once, while `queue` may hold it several times. */
  readonly border = new TileBag();
  private readonly queue = new TilePriorityQueue();
  private readonly map: GameMap;
  private readonly attackerID: number;
  private readonly targetID: number;
  private readonly neighbors = new Uint32Array(4);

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

  /** Queues the target's tiles next to `tile`. */
  advanceFrom(tile: TileRef): void {
    const { map, neighbors } = this;
    const now = QUARTERS_PER_TICK * this.game.ticks();
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const next = neighbors[i];
      if (!this.belongsToTarget(next)) continue;
      this.border.add(next);
      this.queue.enqueue(next, now + this.delay(next));
    }
  }

  /** Removes and returns the next tile. Null if the attack can't take any more tiles. */
  nextTile(): TileRef | null {
    while (this.queue.size() > 0) {
      const tile = this.queue.dequeue();
      this.border.delete(tile);
      // Since the tile was queued, its owner or terrain may have changed, or the attacker may have
      // lost all tiles next to it.
      if (this.belongsToTarget(tile) && this.map.countNeighborsOwnedBy(tile, this.attackerID) > 0)
        return tile;
    }
    return null;
  }

  private belongsToTarget(tile: TileRef): boolean {
    return this.map.ownerID(tile) === this.targetID && this.map.isLand(tile);
  }

  /** How long the tile waits in the queue, in quarters of a tick. */
  private delay(tile: TileRef): number {
    const { map, attackerID } = this;
    const jitter = this.random.nextInt(0, 7);
    return (jitter + 10) * (roughness(map, tile) - 2 * map.countNeighborsOwnedBy(tile, attackerID));
  }
}

function roughness(map: GameMap, tile: TileRef): number {
  const terrain = map.terrainType(tile);
  if (terrain === TerrainType.Plains) return 6;
  return terrain === TerrainType.Highland ? 7 : 8;
}
