import type { UnitType } from "../../protocol/vocabulary";
import type { ReadonlyGameMap, TileRef } from "./GameMap";

const CELL_SIZE = 100;

/** What the grid has to know of a unit. */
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

/** The units of one type, in the cells where they are. */
interface Kind<U> {
  count: number;
  cells: (Set<U> | null)[];
}

/** Finds units near a tile without looking at all the others. */
export class UnitGrid<U extends GridUnit> {
  private readonly columns: number;
  private readonly rows: number;
  /** By type, then by cell. Launchers look out for bombs all the time, and mostly there are none. */
  private readonly kinds = new Map<UnitType, Kind<U>>();

  constructor(private readonly map: Pick<ReadonlyGameMap, "width" | "height" | "x" | "y">) {
    this.columns = Math.ceil(map.width() / CELL_SIZE);
    this.rows = Math.ceil(map.height() / CELL_SIZE);
  }

  addUnit(unit: U): void {
    const kind = this.kindOf(unit.type());
    const cell = this.cellOf(unit.tile());
    kind.cells[cell] ??= new Set();
    kind.cells[cell].add(unit);
    kind.count++;
  }

  /** `tile` is where the grid last heard of the unit. */
  removeUnit(unit: U, tile = unit.tile()): void {
    this.removeFrom(this.cellOf(tile), unit);
  }

  /** How many there are on the whole map, whatever their levels. */
  count(type: UnitType): number {
    return this.kinds.get(type)?.count ?? 0;
  }

  /** To be called after every move. `from` is where the grid last heard of the unit. */
  updateUnitCell(unit: U, from = unit.lastTile()): void {
    const left = this.cellOf(from);
    if (left === this.cellOf(unit.tile())) return;
    this.removeFrom(left, unit);
    this.addUnit(unit);
  }

  /** Cell by cell, in each cell the types in the order asked for, nothing sorted. */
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
    // Every border tile that is drawn asks for a post, and for a long time there are none.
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

  /** Offers the units in range to `accept` until it takes one. */
  private findUnit(
    tile: TileRef,
    range: number,
    types: UnitType | readonly UnitType[],
    includeUnderConstruction: boolean,
    accept: (unit: U, distSquared: number) => boolean,
  ): boolean {
    const kinds = this.presentKinds(types);
    if (kinds.length === 0) return false;
    const x = this.map.x(tile);
    const y = this.map.y(tile);
    const firstColumn = Math.max(0, Math.floor((x - range) / CELL_SIZE));
    const lastColumn = Math.min(this.columns - 1, Math.floor((x + range) / CELL_SIZE));
    const firstRow = Math.max(0, Math.floor((y - range) / CELL_SIZE));
    const lastRow = Math.min(this.rows - 1, Math.floor((y + range) / CELL_SIZE));
    for (let row = firstRow; row <= lastRow; row++) {
      for (let column = firstColumn; column <= lastColumn; column++) {
        for (const { cells } of kinds) {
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

  private kindOf(type: UnitType): Kind<U> {
    let kind = this.kinds.get(type);
    if (kind === undefined) {
      kind = { count: 0, cells: new Array(this.columns * this.rows).fill(null) };
      this.kinds.set(type, kind);
    }
    return kind;
  }

  private presentKinds(types: UnitType | readonly UnitType[]): Kind<U>[] {
    const present: Kind<U>[] = [];
    for (const type of typeof types === "string" ? [types] : types) {
      const kind = this.kinds.get(type);
      if (kind !== undefined && kind.count > 0) present.push(kind);
    }
    return present;
  }

  private removeFrom(cell: number, unit: U): void {
    const kind = this.kindOf(unit.type());
    if (kind.cells[cell]?.delete(unit)) kind.count--;
  }

  private cellOf(tile: TileRef): number {
    const column = (this.map.x(tile) / CELL_SIZE) | 0;
    const row = (this.map.y(tile) / CELL_SIZE) | 0;
    return row * this.columns + column;
  }
}
