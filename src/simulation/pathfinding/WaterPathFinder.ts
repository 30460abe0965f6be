import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { StepResult, TilePathFinder } from "./PathFinder";
import { SteppingPathFinder } from "./SteppingPathFinder";
import { buildWaterPathChain } from "./water/buildWaterPathChain";

const STAGGER_SPREAD = 50;

/** Deals out staggers in turn. Every kind of ship has its own, as a companion of the match. */
export abstract class Staggers {
  private dealt = 0;

  next(): number {
    return this.dealt++ % STAGGER_SPREAD;
  }
}

/**
 * Leads one ship. When the waters of the match have changed, it goes on over the old
 * ones for `stagger` more calls, so that not all ships plan anew in the same tick.
 */
export class WaterPathFinder extends SteppingPathFinder {
  private version: number;
  private pendingVersion = -1;
  private callsToWait = 0;

  constructor(
    private readonly game: Game,
    private readonly stagger = 0,
  ) {
    super(getWaterPathChain(game), game.map());
    this.version = game.waterGraphVersion();
  }

  override next(from: TileRef, to: TileRef, arriveDistance?: number): StepResult<TileRef> {
    this.hearOfNewWaters();
    return super.next(from, to, arriveDistance);
  }

  override route(from: TileRef, to: TileRef): Uint32Array | null {
    this.hearOfNewWaters();
    return super.route(from, to);
  }

  override findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    this.hearOfNewWaters();
    return super.findPath(from, to);
  }

  private hearOfNewWaters(): void {
    const version = this.game.waterGraphVersion();
    if (version === this.version) return;
    if (version !== this.pendingVersion) {
      this.pendingVersion = version;
      this.callsToWait = this.stagger;
    }
    if (this.callsToWait > 0) {
      this.callsToWait--;
    } else {
      this.version = version;
      this.planWith(getWaterPathChain(this.game));
    }
  }
}

/** The finder that all ships of a match share as long as its waters stay the same. */
function getWaterPathChain(game: Game): TilePathFinder {
  return game.companion(WaterPathChain).current();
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
