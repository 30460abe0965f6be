/*
 * Sorts railroads into square cells by the tiles they cover, so that a search reads a few cells
 * instead of every railroad. Registering and unregistering derive the same keys from the same
 * tiles, so those tiles must not change in between.
 */
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { RailroadImpl } from "./RailroadImpl";

/**
 * Finds the railroads near a tile. Searches whole cells, so it can also find railroads outside the
 * radius.
 */
export class RailroadSpatialGrid {
  private readonly cells = new Map<number, Set<RailroadImpl>>();
  private readonly rows: number;

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly cellSize: number,
  ) {
    if (cellSize <= 0) throw new Error("cellSize must be > 0");
    this.rows = Math.ceil(map.height() / cellSize);
  }

  register(railroad: RailroadImpl): void {
    for (const tile of railroad.tiles) {
      const key = this.key(this.cellOf(this.map.x(tile)), this.cellOf(this.map.y(tile)));
      const cell = this.cells.get(key);
      if (cell) cell.add(railroad);
      else this.cells.set(key, new Set([railroad]));
    }
  }

  unregister(railroad: RailroadImpl): void {
    for (const tile of railroad.tiles) {
      const key = this.key(this.cellOf(this.map.x(tile)), this.cellOf(this.map.y(tile)));
      const cell = this.cells.get(key);
      cell?.delete(railroad);
      // Drops empty cells, so that the map holds only cells with a railroad.
      if (cell?.size === 0) this.cells.delete(key);
    }
  }

  /** The result is in column order. In each cell, the oldest railroad comes first. */
  query(tile: TileRef, radius: number): Set<RailroadImpl> {
    const found = new Set<RailroadImpl>();
    const x = this.map.x(tile);
    const y = this.map.y(tile);
    // Rows are clamped because a row outside the map would give the key of a cell in another
    // column. Columns need no clamp, because their keys match no cell.
    const firstRow = Math.max(0, this.cellOf(y - radius));
    const lastRow = Math.min(this.rows - 1, this.cellOf(y + radius));
    for (let column = this.cellOf(x - radius); column <= this.cellOf(x + radius); column++) {
      for (let row = firstRow; row <= lastRow; row++) {
        for (const railroad of this.cells.get(this.key(column, row)) ?? []) found.add(railroad);
      }
    }
    return found;
  }

  private cellOf(coordinate: number): number {
    return Math.floor(coordinate / this.cellSize);
  }

  /**
   * Unique only for rows from 0 to `rows` - 1. With 4 rows, column 1 and row 2 give 6, but so
   * would column 0 and row 6.
   */
  private key(column: number, row: number): number {
    return column * this.rows + row;
  }
}
