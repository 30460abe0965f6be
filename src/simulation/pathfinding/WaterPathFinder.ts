import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { StepResult, TilePathFinder } from "./PathFinder";
import { SteppingPathFinder } from "./SteppingPathFinder";
import { buildWaterPathChain } from "./water/buildWaterPathChain";

const NUM_DELAYS = 50;

/** Gives each new ship the next value for `replanDelay`. Each type of ship has its own subclass. */
export abstract class ReplanDelays {
  private count = 0;

  next(): number {
    return this.count++ % NUM_DELAYS;
  }
}

/**
 * Finds the path of one ship. After the water of the map changed, the ship keeps its old path for
 * `replanDelay` more calls, so that not all ships search new paths in the same tick.
 */
export class WaterPathFinder extends SteppingPathFinder {
  private version: number;
  private pendingVersion = -1;
  private callsToWait = 0;

  constructor(
    private readonly game: Game,
    private readonly replanDelay = 0,
  ) {
    super(getWaterPathChain(game), game.map());
    this.version = game.waterGraphVersion();
  }

  override next(from: TileRef, to: TileRef, arriveDistance?: number): StepResult<TileRef> {
    this.updateWater();
    return super.next(from, to, arriveDistance);
  }

  override remainingPath(from: TileRef, to: TileRef): Uint32Array | null {
    this.updateWater();
    return super.remainingPath(from, to);
  }

  override findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    this.updateWater();
    return super.findPath(from, to);
  }

  private updateWater(): void {
    const version = this.game.waterGraphVersion();
    if (version === this.version) return;
    if (version !== this.pendingVersion) {
      this.pendingVersion = version;
      this.callsToWait = this.replanDelay;
    }
    if (this.callsToWait > 0) {
      this.callsToWait--;
    } else {
      this.version = version;
      this.replaceFinder(getWaterPathChain(this.game));
    }
  }
}

/** The path finder that all ships of the match share, for the current water. */
function getWaterPathChain(game: Game): TilePathFinder {
  return game.singleton(WaterPathChain).current();
}

class WaterPathChain {
  private version = -1;
  private chain: TilePathFinder | null = null;

  constructor(private readonly game: Game) {}

  current(): TilePathFinder {
    const version = this.game.waterGraphVersion();
    if (this.chain === null || version !== this.version) {
      this.chain = buildWaterPathChain(this.game);
      this.version = version;
    }
    return this.chain;
  }
}
