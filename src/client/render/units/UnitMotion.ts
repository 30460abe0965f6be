import type { TileRef } from "../../../protocol/match/terrain";
import type { GameView } from "../../session/view/GameView";
import type { UnitRenderRecord } from "../../session/view/UnitRenders";
import type { UnitView } from "../../session/view/UnitView";

interface Place {
  readonly x: number;
  readonly y: number;
}

interface Step {
  readonly from: Place;
  readonly to: Place;
  readonly start: number;
  readonly duration: number;
}

/** The duration of a first step, when the time between the unit's steps is still unknown. */
const FIRST_STEP_MS = 100;
/** After this time without a step, a unit has stopped, and its next step is a first one. */
const REST_MS = 600;
/** Steps are shown a little longer than they take, so that units don't stop between two steps. */
const OVERLAP = 1.2;

/** Moves units smoothly between tiles, although the simulation moves them only once per tick. */
export class UnitMotion {
  private readonly steps = new Map<number, Step>();

  constructor(private readonly game: GameView) {}

  follow(records: readonly UnitRenderRecord[]): void {
    const now = performance.now();
    for (const { unitId, earliestTile, latestTile, wasDeactivated, wasDeleted } of records) {
      if (wasDeactivated || wasDeleted) this.steps.delete(unitId);
      else if (earliestTile !== latestTile) this.step(unitId, earliestTile, latestTile, now);
    }
  }

  private step(unitId: number, from: TileRef, to: TileRef, now: number): void {
    const last = this.steps.get(unitId);
    const pause = last ? now - last.start : REST_MS;
    this.steps.set(unitId, {
      from: last ? placeOn(last, now) : this.placeOf(from),
      to: this.placeOf(to),
      start: now,
      duration: OVERLAP * (pause < REST_MS ? pause : FIRST_STEP_MS),
    });
  }

  private placeOf(tile: TileRef): Place {
    return { x: this.game.x(tile), y: this.game.y(tile) };
  }

  /** How much of the unit's last step is done, from 0 to 1. */
  share(unitId: number, now: number): number {
    const step = this.steps.get(unitId);
    return step ? shareOf(step, now) : 1;
  }

  /**
   * The unit's current position in tiles. Rounded to whole pixels of the screen, because the
   * sprite would flicker between them.
   */
  place(unit: UnitView, scale: number, now: number): Place {
    const step = this.steps.get(unit.id());
    if (!step || shareOf(step, now) === 1) return this.placeOf(unit.tile());
    const { x, y } = placeOn(step, now);
    return { x: Math.round(x * scale) / scale, y: Math.round(y * scale) / scale };
  }
}

function shareOf({ start, duration }: Step, now: number): number {
  return Math.min(1, (now - start) / duration);
}

function placeOn(step: Step, now: number): Place {
  const { from, to } = step;
  const share = shareOf(step, now);
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}
