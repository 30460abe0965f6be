import { SeededRandom } from "../basics/SeededRandom";
import type { GameMap } from "../board/GameMap";
import { drawnMaps, drawRows } from "./drawnMaps";

/** A map of islands of many sizes, with its mini map. About a third of the map is land. */
export function islandMaps(size: number, seed = 1): { map: GameMap; miniMap: GameMap } {
  const heights = fractalNoise(size, new SeededRandom(seed));
  return drawnMaps(drawRows(size, size, (x, y) => (heights[y * size + x] > 0.56 ? "." : "~")));
}

/** Random heights from 0 to 1, with large hills and smaller ones on them. */
function fractalNoise(size: number, random: SeededRandom): Float32Array {
  const heights = new Float32Array(size * size);
  let weight = 0.5;
  for (let spacing = size / 6; spacing >= 4; spacing /= 2) {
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
