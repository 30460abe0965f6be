import type { UnitType } from "../../protocol/vocabulary";
import type { ReadonlyGameMap, TileRef } from "./GameMap";

const CELL_SIZE = 100;

export interface GridUnit {
  type(): UnitType;
  tile(): TileRef;
  lastTile(): TileRef;
  isActive(): boolean;
  isUnderConstruction(): boolean;
  owner(): { id(): string };
}

export interface NearbyUnit<U> {
  unit: U;
  distSquared: number;
}

interface UnitsOfType<U> {
  count: number;
  /** By cell, row by row. Null if no unit was ever there. */
  cells: (Set<U> | null)[];
}

/** Finds the units near a tile quickly. It divides the map into square cells. */
export class UnitGrid<U extends GridUnit> {
  private readonly columns: number;
  private readonly rows: number;
  private readonly unitsByType = new Map<UnitType, UnitsOfType<U>>();

  constructor(private readonly map: Pick<ReadonlyGameMap, "width" | "height" | "x" | "y">) {
    this.columns = Math.ceil(map.width() / CELL_SIZE);
    this.rows = Math.ceil(map.height() / CELL_SIZE);
  }

  addUnit(unit: U): void {
    const units = this.unitsOf(unit.type());
    const cell = this.cellOf(unit.tile());
    units.cells[cell] ??= new Set();
    units.cells[cell].add(unit);
    units.count++;
  }

  /** `tile` is the unit's tile at the last call of `addUnit` or `updateUnitCell`. */
  removeUnit(unit: U, tile = unit.tile()): void {
    this.removeFrom(this.cellOf(tile), unit);
  }

  /** The number of units on the whole map. Their levels don't matter. */
  count(type: UnitType): number {
    return this.unitsByType.get(type)?.count ?? 0;
  }

  /** Must be called after every move. `from` is the unit's tile before the move. */
  updateUnitCell(unit: U, from = unit.lastTile()): void {
    const oldCell = this.cellOf(from);
    if (oldCell === this.cellOf(unit.tile())) return;
    this.removeFrom(oldCell, unit);
    this.addUnit(unit);
  }

  /** The units in range, cell by cell, and in each cell in the order of `types`. */
  nearbyUnits(
    tile: TileRef,
    range: number,
    types: UnitType | readonly UnitType[],
    predicate?: (entry: NearbyUnit<U>) => boolean,
    includeUnderConstruction = false,
  ): NearbyUnit<U>[] {
    const found: NearbyUnit<U>[] = [];
    this.findUnit(tile, range, types, includeUnderConstruction, (unit, distSquared) => {
      const entry = { unit, distSquared };
      if (!predicate || predicate(entry)) found.push(entry);
      return false;
    });
    return found;
  }

  hasUnitNearby(
    tile: TileRef,
    range: number,
    type: UnitType,
    ownerID?: string,
    includeUnderConstruction = false,
  ): boolean {
    // A shortcut: the page calls this for every border tile, and often no such unit exists.
    if (this.count(type) === 0) return false;
    return this.findUnit(
      tile,
      range,
      type,
      includeUnderConstruction,
      (unit) => ownerID === undefined || unit.owner().id() === ownerID,
    );
  }

  anyUnitNearby(
    tile: TileRef,
    range: number,
    types: readonly UnitType[],
    predicate: (unit: U) => boolean,
    ownerID?: string,
    includeUnderConstruction = false,
  ): boolean {
    return this.findUnit(
      tile,
      range,
      types,
      includeUnderConstruction,
      (unit) => (ownerID === undefined || unit.owner().id() === ownerID) && predicate(unit),
    );
  }

  /** Calls `accept` for the units in range until it returns true. Returns whether it did. */
  private findUnit(
    tile: TileRef,
    range: number,
    types: UnitType | readonly UnitType[],
    includeUnderConstruction: boolean,
    accept: (unit: U, distSquared: number) => boolean,
  ): boolean {
    const existing = this.existingUnits(types);
    if (existing.length === 0) return false;
    const x = this.map.x(tile);
    const y = this.map.y(tile);
    const firstColumn = Math.max(0, Math.floor((x - range) / CELL_SIZE));
    const lastColumn = Math.min(this.columns - 1, Math.floor((x + range) / CELL_SIZE));
    const firstRow = Math.max(0, Math.floor((y - range) / CELL_SIZE));
    const lastRow = Math.min(this.rows - 1, Math.floor((y + range) / CELL_SIZE));
    for (let row = firstRow; row <= lastRow; row++) {
      for (let column = firstColumn; column <= lastColumn; column++) {
        for (const { cells } of existing) {
          const units = cells[row * this.columns + column];
          if (units === null) continue;
          for (const unit of units) {
            if (!unit.isActive()) continue;
            if (!includeUnderConstruction && unit.isUnderConstruction()) continue;
            const dx = this.map.x(unit.tile()) - x;
            const dy = this.map.y(unit.tile()) - y;
            const distSquared = dx * dx + dy * dy;
            if (distSquared <= range * range && accept(unit, distSquared)) return true;
          }
        }
      }
    }
    return false;
  }

  private unitsOf(type: UnitType): UnitsOfType<U> {
    let units = this.unitsByType.get(type);
    if (units === undefined) {
      units = { count: 0, cells: new Array(this.columns * this.rows).fill(null) };
      this.unitsByType.set(type, units);
    }
    return units;
  }

  private existingUnits(types: UnitType | readonly UnitType[]): UnitsOfType<U>[] {
    const existing: UnitsOfType<U>[] = [];
    for (const type of typeof types === "string" ? [types] : types) {
      const units = this.unitsByType.get(type);
      if (units !== undefined && units.count > 0) existing.push(units);
    }
    return existing;
  }

  private removeFrom(cell: number, unit: U): void {
    const units = this.unitsOf(unit.type());
    if (units.cells[cell]?.delete(unit)) units.count--;
  }

  private cellOf(tile: TileRef): number {
    const column = (this.map.x(tile) / CELL_SIZE) | 0;
    const row = (this.map.y(tile) / CELL_SIZE) | 0;
    return row * this.columns + column;
  }
}
