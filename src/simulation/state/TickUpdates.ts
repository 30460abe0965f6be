/*
 * Gathers what changed in a tick until it is taken away: typed updates, changed units, tiles
 * packed as pairs of words, and motion plans. `startTick` hands out the object that `add` fills
 * during the tick. Changed units wait in a set until `reportChangedUnits` turns them into updates,
 * while tiles and plans leave through their own drain methods.
 */
import {
  type AnyUpdate,
  type GameUpdates,
  GameUpdateType,
  type MotionPlan,
} from "../../protocol/match/gameUpdates";
import type { ReadonlyGameMap, TileRef } from "../board/GameMap";
import type { Unit } from "../model/Unit";
import { packMotionPlans } from "./packMotionPlans";

/** Collects the updates of the current tick for the page. */
export class TickUpdates {
  private updates = emptyUpdates();
  private tileWords = new Uint32Array(4096);
  private tileWordCount = 0;
  private plans: MotionPlan[] = [];
  private readonly unitsWithPlan = new Set<number>();
  private readonly changedUnits = new Set<Unit>();

  constructor(private readonly map: ReadonlyGameMap) {}

  /** Keeps the motion plans, so that those of a failed tick are sent with the next tick. */
  startTick(): GameUpdates {
    this.updates = emptyUpdates();
    // Tile words that weren't drained are dropped here.
    this.tileWordCount = 0;
    this.changedUnits.clear();
    return this.updates;
  }

  add(update: AnyUpdate): void {
    const list: AnyUpdate[] = this.updates[update.type];
    list.push(update);
  }

  addChangedUnit(unit: Unit): void {
    this.changedUnits.add(unit);
  }

  /**
   * Reports every move, unless the page makes it by a motion plan. The update holds all other
   * changes of the unit, too.
   */
  addMovedUnit(unit: Unit): void {
    if (this.unitsWithPlan.has(unit.id())) return;
    this.add(unit.toUpdate());
    this.changedUnits.delete(unit);
  }

  reportChangedUnits(): void {
    // The snapshot is taken here, so a unit that changed many times gives one update with its
    // latest state.
    for (const unit of this.changedUnits) this.add(unit.toUpdate());
    this.changedUnits.clear();
  }

  addTile(tile: TileRef): void {
    // The length is even and the count grows by two, so one free place means that the whole pair
    // fits.
    if (this.tileWordCount === this.tileWords.length) {
      const larger = new Uint32Array(this.tileWords.length * 2);
      larger.set(this.tileWords);
      this.tileWords = larger;
    }
    this.tileWords[this.tileWordCount++] = tile;
    // The terrain takes the high 16 bits and the state the low 16. Both are read now, so the map
    // must be changed before this call.
    this.tileWords[this.tileWordCount++] =
      (this.map.terrainByte(tile) << 16) | this.map.tileState(tile);
  }

  drainTiles(): Uint32Array<ArrayBuffer> {
    // `slice` copies the words, because the buffer is filled again from the start.
    const words = this.tileWords.slice(0, this.tileWordCount);
    this.tileWordCount = 0;
    return words;
  }

  addMotionPlan(plan: MotionPlan): void {
    this.plans.push(plan);
    if (plan.kind === "grid") {
      this.unitsWithPlan.add(plan.unitId);
    } else {
      // A train's plan covers its engine and its cars, so the moves of all of them stop being
      // reported.
      this.unitsWithPlan.add(plan.engineUnitId);
      for (const car of plan.carUnitIds) this.unitsWithPlan.add(car);
    }
  }

  /**
   * After this, moves of the unit are reported again.
   */
  forgetUnit(unitID: number): void {
    this.unitsWithPlan.delete(unitID);
  }

  drainMotionPlans(): Uint32Array<ArrayBuffer> | null {
    if (this.plans.length === 0) return null;
    const packed = packMotionPlans(this.plans);
    this.plans = [];
    return packed;
  }
}

function emptyUpdates(): GameUpdates {
  return {
    [GameUpdateType.Tile]: [],
    [GameUpdateType.Unit]: [],
    [GameUpdateType.Player]: [],
    [GameUpdateType.DisplayEvent]: [],
    [GameUpdateType.DisplayChatEvent]: [],
    [GameUpdateType.AllianceRequest]: [],
    [GameUpdateType.AllianceRequestReply]: [],
    [GameUpdateType.BrokeAlliance]: [],
    [GameUpdateType.AllianceExpired]: [],
    [GameUpdateType.AllianceExtension]: [],
    [GameUpdateType.TargetPlayer]: [],
    [GameUpdateType.Emoji]: [],
    [GameUpdateType.Win]: [],
    [GameUpdateType.Hash]: [],
    [GameUpdateType.UnitIncoming]: [],
    [GameUpdateType.BonusEvent]: [],
    [GameUpdateType.RailroadDestructionEvent]: [],
    [GameUpdateType.RailroadConstructionEvent]: [],
    [GameUpdateType.RailroadSnapEvent]: [],
    [GameUpdateType.ConquestEvent]: [],
    [GameUpdateType.EmbargoEvent]: [],
    [GameUpdateType.GamePaused]: [],
  };
}
