/*
 * Builds game maps for tests, from a drawing or from seeded noise. Both ways end in `terrainMap`,
 * which first fills in land and water, then marks the shoreline, and at last derives the
 * magnitudes of the water from its distance to the coast.
 */
import { SeededRandom } from "../basics/SeededRandom";
import { GameMap } from "../board/GameMap";

const LAND = 1 << 7;
const MAX_MAGNITUDE = 31;

/** A map from a drawing: "#" is land, anything else water. */
export function drawnMap(...rows: string[]): GameMap {
  // The first row sets the width. Tiles missing from a shorter row become water.
  return terrainMap(rows[0].length, rows.length, (x, y) => rows[y][x] === "#");
}

/** A sea with islands of all sizes, and its mini map. About a third of it is land. */
export function islandMaps(size: number, seed = 1): { map: GameMap; miniMap: GameMap } {
  const heights = fractalNoise(size, new SeededRandom(seed));
  const isLand = (x: number, y: number) => heights[y * size + x] > 0.56;
  const isMiniLand = (x: number, y: number) => {
    const [left, top] = [x * 2, y * 2];
    const corners = [isLand(left, top), isLand(left + 1, top), isLand(left, top + 1)];
    // A mini tile covers 2 x 2 tiles, and is land if at least two of them are.
    return [...corners, isLand(left + 1, top + 1)].filter((land) => land).length > 1;
  };
  return {
    map: terrainMap(size, size, isLand),
    miniMap: terrainMap(size / 2, size / 2, isMiniLand),
  };
}

/** Marks the coasts and gives the waters their distance to land, as map files do. */
function terrainMap(
  width: number,
  height: number,
  isLand: (x: number, y: number) => boolean,
): GameMap {
  const terrain = new Uint8Array(width * height);
  let numLand = 0;
  for (let tile = 0; tile < terrain.length; tile++) {
    if (!isLand(tile % width, Math.floor(tile / width))) continue;
    terrain[tile] = LAND;
    numLand++;
  }
  const map = new GameMap(width, height, terrain, numLand);

  // -1 stands for water that is not reached yet.
  const distance = new Int32Array(terrain.length).fill(-1);
  const queue: number[] = [];
  for (let tile = 0; tile < terrain.length; tile++) {
    // Coasts on both sides get the bit, but only the water tiles start the spread.
    if (!map.neighbors(tile).some((other) => map.isLand(other) !== map.isLand(tile))) continue;
    map.setShorelineBit(tile);
    if (map.isLand(tile)) continue;
    distance[tile] = 0;
    queue.push(tile);
  }
  // The loop also visits the tiles pushed while it runs, so the distances grow outward in order
  // from all coasts at once.
  for (const tile of queue) {
    for (const next of map.neighbors(tile)) {
      if (map.isLand(next) || distance[next] !== -1) continue;
      distance[next] = distance[tile] + 1;
      queue.push(next);
    }
  }
  for (let tile = 0; tile < terrain.length; tile++) {
    if (map.isLand(tile)) continue;
    const steps = distance[tile];
    // 0 steps give 0, 1 and 2 give 1, 3 gives 2. Water stays at -1 only if the map has no land.
    const magnitude = steps === -1 ? MAX_MAGNITUDE : Math.min(Math.ceil(steps / 2), MAX_MAGNITUDE);
    map.setMagnitude(tile, magnitude);
  }
  return map;
}

/** Heights from 0 to 1 that change slowly over long distances and a little over short ones. */
function fractalNoise(size: number, random: SeededRandom): Float32Array {
  const heights = new Float32Array(size * size);
  let weight = 0.5;
  // A size of 96 gives spacings 16, 8 and 4 with weights 0.5, 0.25 and 0.125. Below size 24 no
  // round runs, and all heights stay 0.
  for (let spacing = size / 6; spacing >= 4; spacing /= 2) {
    // The extra columns leave room for the corners to the right of and below the last tile.
    const columns = Math.ceil(size / spacing) + 2;
    const lattice = Float32Array.from({ length: columns * columns }, () => random.next());
    for (let y = 0; y < size; y++) {
      const row = Math.floor(y / spacing);
      const v = y / spacing - row;
      for (let x = 0; x < size; x++) {
        const column = Math.floor(x / spacing);
        const u = x / spacing - column;
        const corner = row * columns + column;
        const top = lattice[corner] * (1 - u) + lattice[corner + 1] * u;
        const bottom = lattice[corner + columns] * (1 - u) + lattice[corner + columns + 1] * u;
        heights[y * size + x] += weight * (top * (1 - v) + bottom * v);
      }
    }
    weight /= 2;
  }
  return heights;
}
