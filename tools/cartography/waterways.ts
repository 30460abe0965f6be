import { seaTile } from "../maps/terrainColors";
import type { MapFrame } from "./MapFrame";
import type { MapPlan } from "./MapPlan";
import type { Place } from "./projection";

/** Straits that ships must be able to pass, however small the map shows them. */
const straits: readonly (readonly Place[])[] = [
  [
    [29.17, 41.3],
    [29.1, 41.17],
    [29.04, 41.06],
    [28.98, 40.95],
  ],
  [
    [26.95, 40.5],
    [26.7, 40.42],
    [26.4, 40.2],
    [26.37, 40.12],
    [26.12, 39.98],
  ],
  [
    [36.6, 45.5],
    [36.55, 45.3],
    [36.5, 45.05],
  ],
  [
    [12.55, 56.2],
    [12.65, 56.05],
    [12.75, 55.85],
    [12.85, 55.6],
    [12.7, 55.35],
  ],
  [
    [-5.9, 35.92],
    [-5.5, 35.97],
    [-5.2, 36.05],
  ],
  [
    [43.2, 12.8],
    [43.35, 12.55],
    [43.5, 12.3],
  ],
];

/** How many tiles wide a strait is at least, so that ships find it on the coarse maps too. */
const passage = 4;

export function carveWaterways(_plan: MapPlan, frame: MapFrame, tiles: Uint8Array): void {
  for (const strait of straits) {
    carve(frame, tiles, strait, passage, seaTile);
  }
}

function carve(
  frame: MapFrame,
  tiles: Uint8Array,
  line: readonly Place[],
  width: number,
  water: number,
): void {
  const corners = line.map((place) => frame.toTile(place));
  for (let index = 1; index < corners.length; index++) {
    const [fromX, fromY] = corners[index - 1]!;
    const [toX, toY] = corners[index]!;
    if (!frame.holds([fromX, fromY]) && !frame.holds([toX, toY])) {
      continue;
    }
    const steps = Math.ceil(2 * Math.hypot(toX - fromX, toY - fromY)) + 1;
    for (let step = 0; step <= steps; step++) {
      const x = fromX + ((toX - fromX) * step) / steps;
      const y = fromY + ((toY - fromY) * step) / steps;
      digHole(frame, tiles, x, y, width / 2, water);
    }
  }
}

function digHole(
  frame: MapFrame,
  tiles: Uint8Array,
  centerX: number,
  centerY: number,
  radius: number,
  water: number,
): void {
  for (let y = Math.floor(centerY - radius); y <= centerY + radius; y++) {
    for (let x = Math.floor(centerX - radius); x <= centerX + radius; x++) {
      const isNear = Math.hypot(x + 0.5 - centerX, y + 0.5 - centerY) <= radius;
      const tile = y * frame.width + x;
      if (isNear && frame.holds([x, y]) && tiles[tile]! < seaTile) {
        tiles[tile] = water;
      }
    }
  }
}
