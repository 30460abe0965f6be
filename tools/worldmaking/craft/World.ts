/*
 * Holds one byte per tile and shapes it in steps: paint or raise land, flood parts of it, clean up
 * coasts, and finally rank the land by height. A value below seaTile is land and doubles as its
 * magnitude; other values are water. The steps change the tiles in place and return the world, so
 * that calls can be chained. Magnitudes belong at the end, because smoothing creates land with
 * magnitude 0.
 */
import { type lakeTile, type SourceTile, seaTile } from "../../maps/terrainColors";
import type { TerrainPicture } from "../../maps/terrainPicture";
import type { Field, Surface } from "./Field";

export type WaterTile = typeof seaTile | typeof lakeTile;

/** The shares of the land that are plains and highland. The rest is mountains. */
export interface Levels {
  plains: number;
  highland: number;
}

const defaultLevels: Levels = { plains: 0.62, highland: 0.26 };

/** The terrain of a map, while it is being drawn. */
export class World implements TerrainPicture {
  readonly tiles: Uint8Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.tiles = new Uint8Array(width * height).fill(seaTile);
  }

  static paint(width: number, height: number, tile: (x: number, y: number) => SourceTile): World {
    const world = new World(width, height);
    for (let y = 0, at = 0; y < height; y++) {
      for (let x = 0; x < width; x++, at++) {
        world.tiles[at] = tile(x, y);
      }
    }
    return world;
  }

  /** Creates land wherever the surface is above 0. */
  static raise(width: number, height: number, land: Surface): World {
    return World.paint(width, height, (x, y) => (land(x, y) > 0 ? 0 : seaTile));
  }

  /**
   * Places outside of the map count as not being land, so callers need no bounds check.
   */
  isLand(x: number, y: number): boolean {
    return (
      x >= 0 &&
      y >= 0 &&
      x < this.width &&
      y < this.height &&
      this.tiles[y * this.width + x] < seaTile
    );
  }

  get landTiles(): number {
    // Counts all tiles again at each access, so keep the result when it is needed in a loop.
    return this.tiles.reduce((count, tile) => count + (tile < seaTile ? 1 : 0), 0);
  }

  /** Turns land into water wherever the surface is above 0. */
  flood(water: Surface, kind: WaterTile): this {
    for (let y = 0, at = 0; y < this.height; y++) {
      for (let x = 0; x < this.width; x++, at++) {
        // Only land is flooded, so a lake that reaches into the sea leaves the sea tiles as they
        // are.
        if (this.tiles[at] < seaTile && water(x, y) > 0) {
          this.tiles[at] = kind;
        }
      }
    }
    return this;
  }

  /** Removes strips of land and water that are one or two tiles wide. */
  smoothed(passes = 2): this {
    const { width, height, tiles } = this;
    for (let pass = 0; pass < passes; pass++) {
      // Each pass reads from a copy. Otherwise tiles changed earlier in the pass would influence
      // their neighbours, and the result would depend on the scan direction.
      const before = tiles.slice();
      // The outermost tiles lack some neighbours and are never changed.
      for (let y = 1; y < height - 1; y++) {
        for (let x = 1; x < width - 1; x++) {
          const at = y * width + x;
          let land = 0;
          let water: SourceTile = seaTile;
          for (let dy = -width; dy <= width; dy += width) {
            for (let dx = -1; dx <= 1; dx++) {
              const tile = before[at + dy + dx];
              if (tile < seaTile) {
                land++;
              } else {
                // Remembers the kind of water met last in the 3 by 3 block, so that land beside a
                // lake becomes lake and not sea.
                water = tile;
              }
            }
          }
          const isLand = before[at] < seaTile;
          // The count includes the tile itself. On a straight coast, a land tile counts 6 and a
          // water tile 3, so both stay. A land strip one tile wide counts 3 and turns into water.
          if (isLand && land < 4) {
            tiles[at] = water;
          } else if (!isLand && land > 5) {
            tiles[at] = 0;
          }
        }
      }
    }
    return this;
  }

  /** Removes islands and ponds that have fewer tiles. */
  withoutSpecks(minIslandSize: number, minPondSize: number): this {
    const { width, height, tiles } = this;
    const seen = new Uint8Array(tiles.length);
    // Serves both as the queue of the search and as the list of tiles to replace.
    const patch = new Int32Array(tiles.length);
    for (let start = 0; start < tiles.length; start++) {
      if (seen[start]) {
        continue;
      }
      const isLand = tiles[start] < seaTile;
      let count = 0;
      let shore: SourceTile = isLand ? seaTile : 0;
      const visit = (tile: number) => {
        // A tile of the other kind ends the patch and lends its value to it: an island in a lake
        // becomes lake, and a pond takes the magnitude of land beside it. Sea and lake tiles that
        // touch form one patch.
        if (tiles[tile] < seaTile !== isLand) {
          shore = tiles[tile];
        } else if (!seen[tile]) {
          seen[tile] = 1;
          patch[count++] = tile;
        }
      };
      visit(start);
      // The count grows during this loop as visit adds tiles; the loop ends when no new neighbour
      // is found.
      for (let i = 0; i < count; i++) {
        const tile = patch[i];
        const x = tile % width;
        // Without the checks of x, a patch would continue on the opposite edge of the map, in the
        // next or previous row.
        if (x > 0) visit(tile - 1);
        if (x < width - 1) visit(tile + 1);
        if (tile >= width) visit(tile - width);
        if (tile < width * (height - 1)) visit(tile + width);
      }
      if (count < (isLand ? minIslandSize : minPondSize)) {
        for (let i = 0; i < count; i++) {
          tiles[patch[i]] = shore;
        }
      }
    }
    return this;
  }

  /**
   * Sets the magnitudes of the land by the rank of its heights, so that plains, highland and
   * mountains have the given shares. Only tiles for which `among` returns true are ranked and set.
   */
  setMagnitudes(
    heights: Field,
    { plains, highland }: Levels = defaultLevels,
    among: (tile: number) => boolean = () => true,
  ): this {
    const { tiles } = this;
    const land: number[] = [];
    for (let tile = 0; tile < tiles.length; tile++) {
      if (tiles[tile] < seaTile && among(tile)) {
        land.push(tile);
      }
    }
    // The heights are looked up by tile index, so the field must have the same size as the world.
    // A typed array sorts by number without a comparison function.
    const sorted = Float32Array.from(land, (tile) => heights.values[tile]).sort();
    const limits: number[] = [];
    const share = (from: number, part: number, steps: number) => {
      for (let step = 1; step <= steps; step++) {
        // With 100 land tiles and the default plains of 0.62, the first rank is 0.062, so the
        // first limit is the height at index 6.
        const rank = from + (part * step) / steps;
        // The last rank is about 1, which would point behind the end of the list.
        limits.push(sorted[Math.min(sorted.length - 1, Math.floor(rank * sorted.length))]);
      }
    };
    share(0, plains, 10);
    share(plains, highland, 10);
    share(plains + highland, 1 - plains - highland, 11);
    for (const tile of land) {
      const height = heights.values[tile];
      let magnitude = 0;
      // The magnitude is the number of limits below the height: up to 9 for plains, 10 to 19 for
      // highland and 20 to 30 for mountains. Equal heights get equal magnitudes, so large flat
      // areas can shift the shares.
      while (magnitude < 30 && height > limits[magnitude]) {
        magnitude++;
      }
      tiles[tile] = magnitude;
    }
    return this;
  }
}
