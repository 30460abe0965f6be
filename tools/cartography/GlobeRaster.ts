import { type Outlines, unitsPerDegree } from "./outlines";

/** The part of the globe that a map shows, in degrees. East may lie beyond 180. */
export interface GlobeWindow {
  west: number;
  east: number;
  south: number;
  north: number;
}

/**
 * A fine grid of longitudes and latitudes, which marks the cells inside of outlines. Maps read
 * it through their projection, so that no outline has to be split at the edge of a map.
 */
export class GlobeRaster {
  private readonly columns: number;
  private readonly rows: number;
  private readonly cells: Uint8Array;

  constructor(
    private readonly window: GlobeWindow,
    private readonly longitudeStep: number,
    private readonly latitudeStep: number,
  ) {
    this.columns = Math.ceil((window.east - window.west) / longitudeStep);
    this.rows = Math.ceil((window.north - window.south) / latitudeStep);
    this.cells = new Uint8Array(this.columns * this.rows);
  }

  /** Fills by the even-odd rule: each edge inverts all cells to its right. */
  fill(outlines: Outlines): this {
    for (const longitudeOffset of [-360, 0, 360]) {
      this.flipAtEdges(outlines, longitudeOffset);
    }
    const { cells, columns } = this;
    for (let row = 0; row < cells.length; row += columns) {
      for (let cell = row + 1; cell < row + columns; cell++) {
        cells[cell] ^= cells[cell - 1];
      }
    }
    return this;
  }

  has(longitude: number, latitude: number): boolean {
    const east = (((longitude - this.window.west) % 360) + 360) % 360;
    const column = Math.floor(east / this.longitudeStep);
    const row = Math.floor((latitude - this.window.south) / this.latitudeStep);
    return (
      row >= 0 &&
      column < this.columns &&
      row < this.rows &&
      this.cells[row * this.columns + column] === 1
    );
  }

  private flipAtEdges({ starts, points }: Outlines, longitudeOffset: number): void {
    const { cells, columns, rows } = this;
    const perColumn = 1 / (unitsPerDegree * this.longitudeStep);
    const perRow = 1 / (unitsPerDegree * this.latitudeStep);
    const left = (this.window.west - longitudeOffset) / this.longitudeStep + 0.5;
    const bottom = this.window.south / this.latitudeStep + 0.5;
    for (let ring = 0; ring + 1 < starts.length; ring++) {
      const end = starts[ring + 1] - 2;
      let x = points[end] * perColumn - left;
      let y = points[end + 1] * perRow - bottom;
      for (let at = starts[ring]; at <= end; at += 2) {
        const fromX = x;
        const fromY = y;
        x = points[at] * perColumn - left;
        y = points[at + 1] * perRow - bottom;
        const first = Math.max(0, Math.ceil(Math.min(fromY, y)));
        const last = Math.min(rows, Math.ceil(Math.max(fromY, y)));
        for (let row = first; row < last; row++) {
          const column = Math.ceil(fromX + ((row - fromY) / (y - fromY)) * (x - fromX));
          if (column < columns) {
            cells[row * columns + Math.max(0, column)] ^= 1;
          }
        }
      }
    }
  }
}
