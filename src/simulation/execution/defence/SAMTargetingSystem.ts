import { UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";

const targetTypes = [UnitType.AtomBomb, UnitType.HydrogenBomb];

export interface SAMTarget {
  unit: Unit;
  /** Where the missile hits the bomb. */
  tile: TileRef;
}

interface PlannedShot {
  tick: number;
  tile: TileRef;
}

/** Calculates once for each bomb when the launcher must fire to hit it in flight. */
export class SAMTargetingSystem {
  /** By unit id. Null for a bomb that the launcher can't reach. */
  private readonly precomputedNukes = new Map<number, PlannedShot | null>();
  private readonly missileSpeed: number;

  constructor(
    private readonly game: Game,
    private readonly sam: Unit,
  ) {
    this.missileSpeed = game.config().defaultSamMissileSpeed();
  }

  getSingleTarget(ticks: number): SAMTarget | null {
    const nukes = this.nukesInSight();
    this.updateUnreachableNukes(nukes);
    let best: SAMTarget | null = null;
    for (const unit of nukes) {
      const tile = this.dueInterceptionTile(unit, ticks);
      if (tile === null) continue;
      const isWorse = best?.unit.type() !== UnitType.HydrogenBomb;
      if (best === null || (isWorse && unit.type() === UnitType.HydrogenBomb))
        best = { unit, tile };
    }
    return best;
  }

  private nukesInSight(): Unit[] {
    const { game, sam } = this;
    const owner = sam.owner();
    return game
      .nearbyUnits(
        sam.tile(),
        2 * game.config().maxSamRange(),
        targetTypes,
        ({ unit }) =>
          !unit.targetedBySAM() && unit.owner() !== owner && !owner.isFriendly(unit.owner()),
      )
      .map(({ unit }) => unit);
  }

  private updateUnreachableNukes(nukes: readonly Unit[]): void {
    if (this.precomputedNukes.size === 0) return;
    const inSight = new Set(nukes.map((nuke) => nuke.id()));
    for (const id of this.precomputedNukes.keys()) {
      if (!inSight.has(id)) this.precomputedNukes.delete(id);
    }
  }

  /** Where a missile that is fired now hits the bomb, or null if it is too early. */
  private dueInterceptionTile(nuke: Unit, ticks: number): TileRef | null {
    const planned = this.precomputedNukes.get(nuke.id());
    if (planned === null) return null;
    if (planned !== undefined) {
      if (planned.tick > ticks) return null;
      this.precomputedNukes.delete(nuke.id());
      if (planned.tick === ticks) return planned.tile;
    }
    const interception = this.computeInterceptionTile(nuke);
    if (interception !== null && interception.tick <= 1) return interception.tile;
    this.precomputedNukes.set(
      nuke.id(),
      interception && { tick: ticks + interception.tick, tile: interception.tile },
    );
    return null;
  }

  /** The first tile that a missile can reach in time, and the ticks to wait before firing. */
  private computeInterceptionTile(nuke: Unit): PlannedShot | null {
    const { game, sam } = this;
    const range = game.config().samRange(sam.level());
    const trajectory = nuke.trajectory();
    const currentIndex = nuke.trajectoryIndex();
    for (let ahead = 0; currentIndex + ahead < trajectory.length; ahead++) {
      const { tile, targetable } = trajectory[currentIndex + ahead];
      if (!targetable || game.euclideanDistSquared(sam.tile(), tile) > range * range) continue;
      const ticksToReach = this.tickToReach(sam.tile(), tile);
      if (ticksToReach <= ahead) return { tick: ahead - ticksToReach, tile };
    }
    return null;
  }

  private tickToReach(from: TileRef, to: TileRef): number {
    return Math.ceil(this.game.manhattanDist(from, to) / this.missileSpeed);
  }
}
