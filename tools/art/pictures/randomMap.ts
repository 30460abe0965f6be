/*
 * Builds the terrain of a small invented map and has it drawn as a thumbnail. The closeness of a
 * tile to a line of points or to a dot gives a base height, noise roughens it, and the sign of the
 * sum decides between sea and land.
 */
import { hills, ridges } from "../../cartography/noise";
import { seaTile } from "../../maps/terrainColors";
import { drawThumbnail } from "../../maps/thumbnail";

const width = 640;
const height = 400;
const seed = 88;

interface Point {
  x: number;
  y: number;
}

/** Points along the stroke of a question mark, without its dot. */
const mark: Point[] = [
  ...Array.from({ length: 17 }, (_, index) => {
    const angle = Math.PI * (1 + (index / 16) * 1.42);
    return { x: 320 + Math.cos(angle) * 76, y: 136 + Math.sin(angle) * 70 };
  }),
  { x: 330, y: 206 },
  { x: 320, y: 230 },
];
const dot: Point = { x: 320, y: 334 };

/**
 * Measures to the nearest point of a segment: from (0, 0) to (10, 0), the point (13, 4) has its
 * share cut from 1.3 to 1 and gets 5. The two ends must differ, or the division is by zero.
 */
function distanceTo({ x, y }: Point, from: Point, to: Point): number {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const share = ((x - from.x) * dx + (y - from.y) * dy) / (dx * dx + dy * dy);
  const near = Math.max(0, Math.min(1, share));
  return Math.hypot(x - from.x - dx * near, y - from.y - dy * near);
}

/** The picture for a random map: an island in the shape of a question mark. */
export function randomMap(): Promise<Buffer> {
  const tiles = new Uint8Array(width * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const spot = { x, y };
      const stroke = Math.min(
        ...mark.slice(1).map((to, index) => distanceTo(spot, mark[index], to)),
      );
      const shape = Math.max(1 - stroke / 33, 1 - Math.hypot(x - dot.x, y - dot.y) / 34);
      const rise = shape + hills(x / 26, y / 26, 4, seed) * 0.45;
      const tile = y * width + x;
      if (rise <= 0) {
        tiles[tile] = seaTile;
      } else {
        // Hides the outer `height` in this block. The limits below keep land from 0 to 30, and the
        // byte array drops the fraction.
        const height = rise * 10 + ridges(x / 40, y / 40, 4, seed + 7) * rise * 24;
        tiles[tile] = Math.max(0, Math.min(30, height));
      }
    }
  }
  return drawThumbnail({ width, height, tiles });
}
