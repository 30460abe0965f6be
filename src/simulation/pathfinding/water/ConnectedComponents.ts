import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** The component of land tiles; no body of water bears this number. */
const LAND_MARKER = 255;

/** Numbers the bodies of water of a map, from 1, in order of their first tiles. */
export class ConnectedComponents {
  private componentIds: Uint32Array = new Uint32Array(0);

  constructor(private readonly map: ReadonlyGameMap) {}

  initialize(): void {
    DebugSpan.wrap("ConnectedComponents:initialize", () => {
      this.componentIds = labelWater(this.map);
    });
  }

  getComponentId(tile: TileRef): number {
    return this.componentIds[tile] ?? 0;
  }

  /** Whether the tile was water when the numbers were given. */
  isWater(tile: TileRef): boolean {
    return this.componentIds[tile] !== LAND_MARKER;
  }
}

/**
 * Two passes: the first joins each water tile to those above and left of it, and
 * notes where two labels turn out to be one body; the second writes final numbers.
 */
function labelWater(map: ReadonlyGameMap): Uint32Array {
  const width = map.width();
  const labels = new Uint32Array(width * map.height());
  const parents = [0];
  const root = (label: number): number => {
    while (parents[label] !== label) {
      parents[label] = parents[parents[label]];
      label = parents[label];
    }
    return label;
  };

  for (let rowStart = 0; rowStart < labels.length; rowStart += width) {
    let left = 0;
    for (let tile = rowStart; tile < rowStart + width; tile++) {
      if (map.isLand(tile)) {
        left = 0;
        continue;
      }
      const above = rowStart === 0 ? 0 : labels[tile - width];
      if (left === 0 && above === 0) {
        left = parents.length;
        parents.push(left);
      } else if (left === 0) {
        left = above;
      } else if (above !== 0 && above !== left) {
        const a = root(left);
        const b = root(above);
        left = Math.min(a, b);
        parents[Math.max(a, b)] = left;
      }
      labels[tile] = left;
    }
  }

  // A label's root is the oldest of its body, so roots come in order of first tiles.
  const numbers = new Uint32Array(parents.length);
  let count = 0;
  for (let label = 1; label < parents.length; label++) {
    if (parents[label] === label) {
      count++;
      if (count === LAND_MARKER) count++;
      numbers[label] = count;
    } else {
      numbers[label] = numbers[root(label)];
    }
  }
  numbers[0] = LAND_MARKER;
  for (let tile = 0; tile < labels.length; tile++) labels[tile] = numbers[labels[tile]];
  return labels;
}
