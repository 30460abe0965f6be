/*
 * Collects what happened to units, so that drawing code can handle each unit once per frame.
 * `record` creates or extends a unit's entry in `pending`, and `records` hands these entries out
 * and starts an empty collection. Changes that arrive while a list is handed out therefore wait
 * for the next one. Limits on records and tiles set a flag, which `areTooMany` reports for the
 * list in use.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType, UnitTypeSet } from "../../../protocol/vocabulary";
import type { UnitView } from "./UnitView";

/** All changes of a unit since the last frame. */
export interface UnitRenderRecord {
  readonly unitId: number;
  unitType: UnitType;
  ownerID: number;
  lastOwnerID: number | undefined;
  readonly earliestTile: TileRef;
  latestTile: TileRef;
  /** The unit's path from the earliest to the latest tile, without direct repetitions. */
  readonly tiles: TileRef[];
  becameActive: boolean;
  wasDeactivated: boolean;
  wasDeleted: boolean;
  reachedTarget: boolean;
  underConstruction: boolean;
  targetTile: TileRef | undefined;
  /**
   * Stays true if the health rises again before the frame, so `latestHealth` may be higher than
   * after the loss.
   */
  healthDecreased: boolean;
  previousHealth: number | undefined;
  latestHealth: number | undefined;
  /**
   * Set when the record is created. Later changes update `unitType` but not this.
   */
  readonly hasTrail: boolean;
  /** The unit has passed more tiles than a record can hold. */
  incomplete: boolean;
}

export interface UnitChange {
  previousTile?: TileRef;
  previousHealth?: number;
  becameActive?: boolean;
  wasDeactivated?: boolean;
  wasDeleted?: boolean;
}

/**
 * Reaching any of these limits sets the overflow flag. Only the limit of a single record also
 * stops tiles from being stored, while further records are still added.
 */
const MAX_RECORDS = 2048;
const MAX_TILES = 16_384;
const MAX_TILES_OF_RECORD = 512;

const trailTypes = new UnitTypeSet([
  UnitType.TransportShip,
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRV,
]);

/**
 * Combines all changes of each unit between two frames. The first layer that calls `records` fixes
 * the list for all other layers, until `clear` is called.
 */
export class UnitRenders {
  private pending = new Map<number, UnitRenderRecord>();
  private pendingTiles = 0;
  private hasOverflowed = false;
  /**
   * Null means that no list is handed out. An empty list is a valid one and also stays until
   * `clear`.
   */
  private frozen: readonly UnitRenderRecord[] | null = null;
  private frozenHasOverflowed = false;

  record(unit: UnitView, change: UnitChange = {}): void {
    const start = change.previousTile ?? unit.lastTile();
    const record = this.pending.get(unit.id());
    if (record) this.merge(record, unit, change, start);
    else this.add(unit, change, start);
  }

  /** For a unit whose `UnitView` is already removed. */
  markDeleted(unitId: number): void {
    // Only waiting changes are marked. A unit without any gets no record, and a list already
    // handed out isn't touched.
    const record = this.pending.get(unitId);
    if (record) record.wasDeleted = true;
  }

  records(): readonly UnitRenderRecord[] {
    if (this.frozen) return this.frozen;
    this.frozen = [...this.pending.values()];
    this.frozenHasOverflowed = this.hasOverflowed;
    // A new map is needed because the frozen list holds the same record objects. Otherwise, later
    // changes would be merged into records that layers are still drawing.
    this.pending = new Map();
    this.pendingTiles = 0;
    this.hasOverflowed = false;
    return this.frozen;
  }

  /** Called when all layers have used the records. */
  clear(): void {
    this.frozen = null;
  }

  count(): number {
    // A unit with a frozen record and newer changes counts twice.
    return (this.frozen?.length ?? 0) + this.pending.size;
  }

  /** Whether to redraw all units, because that is faster or because records are incomplete. */
  areTooMany(): boolean {
    return this.frozen ? this.frozenHasOverflowed : this.hasOverflowed;
  }

  private add(unit: UnitView, change: UnitChange, start: TileRef): void {
    const current = unit.tile();
    const latestHealth = unit.hasHealth() ? unit.health() : undefined;
    const record: UnitRenderRecord = {
      unitId: unit.id(),
      unitType: unit.type(),
      ownerID: unit.ownerID(),
      lastOwnerID: unit.lastOwnerID(),
      earliestTile: start,
      latestTile: current,
      tiles: start === current ? [start] : [start, current],
      becameActive: change.becameActive === true,
      wasDeactivated: change.wasDeactivated === true,
      wasDeleted: change.wasDeleted === true,
      reachedTarget: unit.reachedTarget(),
      underConstruction: unit.isUnderConstruction(),
      targetTile: unit.targetTile(),
      healthDecreased: isLower(latestHealth, change.previousHealth),
      previousHealth: change.previousHealth,
      latestHealth,
      hasTrail: trailTypes.has(unit.type()),
      incomplete: false,
    };
    this.pending.set(record.unitId, record);
    this.countTiles(record.tiles.length);
    if (this.pending.size >= MAX_RECORDS) this.hasOverflowed = true;
  }

  private merge(
    record: UnitRenderRecord,
    unit: UnitView,
    change: UnitChange,
    start: TileRef,
  ): void {
    record.unitType = unit.type();
    record.ownerID = unit.ownerID();
    record.lastOwnerID = unit.lastOwnerID();
    record.reachedTarget = unit.reachedTarget();
    record.underConstruction = unit.isUnderConstruction();
    record.targetTile = unit.targetTile();
    // A unit that no longer has health keeps the last known value in its record.
    if (unit.hasHealth()) record.latestHealth = unit.health();
    record.becameActive ||= change.becameActive === true;
    record.wasDeactivated ||= change.wasDeactivated === true;
    record.wasDeleted ||= change.wasDeleted === true;
    if (isLower(record.latestHealth, change.previousHealth)) {
      record.healthDecreased = true;
      // Keeps the earliest value across several losses: after 100 to 80 and 80 to 60, the record
      // says 100 before and 60 now.
      record.previousHealth ??= change.previousHealth;
    }
    // The start is added too, in case the unit didn't continue from the last recorded tile. After
    // tile 5, a move from 7 to 8 adds both, whereas a move from 5 to 6 adds only 6.
    this.appendTile(record, start);
    this.appendTile(record, unit.tile());
  }

  private appendTile(record: UnitRenderRecord, tile: TileRef): void {
    if (tile === record.latestTile) return;
    // Set before the limit is checked, so the end of the path is right even in an incomplete
    // record.
    record.latestTile = tile;
    if (record.tiles.length >= MAX_TILES_OF_RECORD) {
      record.incomplete = true;
      this.hasOverflowed = true;
      return;
    }
    record.tiles.push(tile);
    this.countTiles(1);
  }

  private countTiles(added: number): void {
    this.pendingTiles += added;
    if (this.pendingTiles >= MAX_TILES) this.hasOverflowed = true;
  }
}

/**
 * An unknown value on either side doesn't count as a loss.
 */
function isLower(health: number | undefined, before: number | undefined): boolean {
  return health !== undefined && before !== undefined && health < before;
}
