import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType, UnitTypeSet } from "../../../protocol/vocabulary";
import type { UnitView } from "./UnitView";

/** All that happened to a unit since the layers last looked. */
export interface UnitRenderRecord {
  readonly unitId: number;
  unitType: UnitType;
  ownerID: number;
  lastOwnerID: number | undefined;
  readonly earliestTile: TileRef;
  latestTile: TileRef;
  /** Where it passed, from the earliest tile to the latest, no tile twice in a row. */
  readonly tiles: TileRef[];
  becameActive: boolean;
  wasDeactivated: boolean;
  wasDeleted: boolean;
  reachedTarget: boolean;
  underConstruction: boolean;
  targetTile: TileRef | undefined;
  healthDecreased: boolean;
  previousHealth: number | undefined;
  latestHealth: number | undefined;
  readonly hasTrail: boolean;
  /** It passed more tiles than a record holds. */
  incomplete: boolean;
}

export interface UnitChange {
  previousTile?: TileRef;
  previousHealth?: number;
  becameActive?: boolean;
  wasDeactivated?: boolean;
  wasDeleted?: boolean;
}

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
 * Sums up what happened to each unit between two looks of the layers. The first layer
 * that asks closes the account; all others of the same pass get the same list.
 */
export class UnitRenders {
  private pending = new Map<number, UnitRenderRecord>();
  private pendingTiles = 0;
  private hasOverflown = false;
  private frozen: readonly UnitRenderRecord[] | null = null;
  private frozenHasOverflown = false;

  record(unit: UnitView, change: UnitChange = {}): void {
    const start = change.previousTile ?? unit.lastTile();
    const record = this.pending.get(unit.id());
    if (record) this.merge(record, unit, change, start);
    else this.add(unit, change, start);
  }

  /** For a unit whose view is gone already. */
  markDeleted(unitId: number): void {
    const record = this.pending.get(unitId);
    if (record) record.wasDeleted = true;
  }

  records(): readonly UnitRenderRecord[] {
    if (this.frozen) return this.frozen;
    this.frozen = [...this.pending.values()];
    this.frozenHasOverflown = this.hasOverflown;
    this.pending = new Map();
    this.pendingTiles = 0;
    this.hasOverflown = false;
    return this.frozen;
  }

  /** The layers have all looked. */
  clear(): void {
    this.frozen = null;
  }

  count(): number {
    return (this.frozen?.length ?? 0) + this.pending.size;
  }

  /** Whether drawing all units anew is less work, or the only way to draw them right. */
  areTooMany(): boolean {
    return this.frozen ? this.frozenHasOverflown : this.hasOverflown;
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
    if (this.pending.size >= MAX_RECORDS) this.hasOverflown = true;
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
    if (unit.hasHealth()) record.latestHealth = unit.health();
    record.becameActive ||= change.becameActive === true;
    record.wasDeactivated ||= change.wasDeactivated === true;
    record.wasDeleted ||= change.wasDeleted === true;
    if (isLower(record.latestHealth, change.previousHealth)) {
      record.healthDecreased = true;
      record.previousHealth ??= change.previousHealth;
    }
    this.appendTile(record, start);
    this.appendTile(record, unit.tile());
  }

  private appendTile(record: UnitRenderRecord, tile: TileRef): void {
    if (tile === record.latestTile) return;
    record.latestTile = tile;
    if (record.tiles.length >= MAX_TILES_OF_RECORD) {
      record.incomplete = true;
      this.hasOverflown = true;
      return;
    }
    record.tiles.push(tile);
    this.countTiles(1);
  }

  private countTiles(added: number): void {
    this.pendingTiles += added;
    if (this.pendingTiles >= MAX_TILES) this.hasOverflown = true;
  }
}

function isLower(health: number | undefined, before: number | undefined): boolean {
  return health !== undefined && before !== undefined && health < before;
}
