import { halveWater } from "./halveWater";
import { neighborsOf } from "./terrainBytes";
import { impassableTile, lakeTile, seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

const maxAttempts = 100;

/**
 * Returns copies of the map at half and at a quarter of its size. Where a creek and its bank are
 * too thin to appear on a copy, the creek is filled on the map and both copies, so that all show
 * the same passages.
 */
export function coarseMaps(full: TerrainPicture): [half: TerrainPicture, quarter: TerrainPicture] {
  for (let attempt = 0; attempt < maxAttempts; attempt++) {
    const half = halveWater(full);
    if (half.conflicts.length > 0) {
      fillCells(full, half.conflicts, 2);
      continue;
    }
    const halfPicture = halveLand(full, half.water);
    const quarter = halveWater(halfPicture);
    if (quarter.conflicts.length === 0) {
      return [halfPicture, halveLand(halfPicture, quarter.water)];
    }
    fillCells(full, quarter.conflicts, 4);
  }
  throw new Error("The map has too many thin channels for its smaller copies");
}

function fillCells({ width, tiles }: TerrainPicture, cells: number[], size: number): void {
  const columns = width / size;
  for (const cell of cells) {
    const corner = size * ((cell % columns) + Math.floor(cell / columns) * width);
    for (let part = 0; part < size * size; part++) {
      const tile = corner + (part % size) + Math.floor(part / size) * width;
      if (tiles[tile] >= seaTile) {
        const bank = neighborsOf(tile, width, tiles.length).find(
          (near) => tiles[near] < impassableTile,
        );
        tiles[tile] = bank === undefined ? 0 : tiles[bank];
      }
    }
  }
}

/** Turns each land cell into the mean of its land tiles. */
function halveLand({ width, height, tiles }: TerrainPicture, water: Uint8Array): TerrainPicture {
  const columns = width / 2;
  const cells = new Uint8Array(water.length);
  for (let cell = 0; cell < cells.length; cell++) {
    const corner = 2 * ((cell % columns) + Math.floor(cell / columns) * width);
    let land = 0;
    let impassable = 0;
    let magnitudes = 0;
    let isSea = false;
    for (const tile of [corner, corner + 1, corner + width, corner + width + 1]) {
      const kind = tiles[tile];
      isSea ||= kind === seaTile;
      impassable += kind === impassableTile ? 1 : 0;
      if (kind < impassableTile) {
        land++;
        magnitudes += kind;
      }
    }
    if (water[cell]) {
      cells[cell] = isSea ? seaTile : lakeTile;
    } else {
      cells[cell] =
        impassable >= Math.max(1, land) ? impassableTile : Math.round(magnitudes / land);
    }
  }
  return { width: columns, height: height / 2, tiles: cells };
}
