import type { NameViewData } from "../../protocol/match/gameUpdates";
import { type BoundingBox, tileBoundingBox } from "../board/geometry";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

const MAX_LABEL_GRID_SIZE = 4096;

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Sample points of a player's land. */
export interface LabelGrid {
  columns: number;
  rows: number;
  /** Row by row: 1 if a label may cover the point, otherwise 0. */
  free: Uint8Array;
}

/** The position and the size of the player's name, in the largest free rectangle of the land. */
export function placeNameLabel(game: Game, player: Player): NameViewData {
  const box =
    player.largestClusterBoundingBox ?? tileBoundingBox(game, player.borderTiles().toArray());
  const scale = labelScale(box);
  const cells = largestLabelRectangle(sampleLabelGrid(game, player, box, scale));
  const land: Rectangle = {
    x: cells.x * scale,
    y: cells.y * scale,
    width: cells.width * scale,
    height: cells.height * scale,
  };
  const centerX = Math.floor(land.x + land.width / 2 + box.min.x);
  const centerY = Math.floor(land.y + land.height / 2 + box.min.y);
  const size = labelFontSize(land, player.name());
  return { x: centerX, y: Math.ceil(centerY - size / 3), size };
}

/** The distance between sample points, in tiles. It is larger for large land, to save time. */
function labelScale({ min, max }: BoundingBox): number {
  const shorterSide = Math.min(max.x - min.x, max.y - min.y);
  if (shorterSide < 25) return 1;
  if (shorterSide < 50) return 2;
  if (shorterSide < 100) return 4;
  if (shorterSide < 250) return 8;
  return shorterSide < 500 ? 16 : 32;
}

/** A label may also cover lakes, shores and fallout, because they show nothing important. */
function sampleLabelGrid(
  game: Game,
  player: Player,
  { min, max }: BoundingBox,
  scale: number,
): LabelGrid {
  const left = Math.floor(min.x / scale);
  const top = Math.floor(min.y / scale);
  const columns = Math.floor(max.x / scale) - left + 1;
  const rows = Math.floor(max.y / scale) - top + 1;
  const fits = (length: number) => length >= 1 && length <= MAX_LABEL_GRID_SIZE;
  if (!fits(columns) || !fits(rows)) return { columns: 0, rows: 0, free: new Uint8Array(0) };

  const map = game.map();
  const owner = player.smallID();
  const free = new Uint8Array(columns * rows);
  let cell = 0;
  for (let row = 0; row < rows; row++) {
    let tile = map.ref(left * scale, (top + row) * scale);
    for (let column = 0; column < columns; column++, tile += scale, cell++) {
      const isFree =
        map.ownerID(tile) === owner ||
        map.isLake(tile) ||
        map.isShore(tile) ||
        map.hasFallout(tile);
      if (isFree) free[cell] = 1;
    }
  }
  return { columns, rows, free };
}

/** The largest rectangle of free points, the first of several. */
export function largestLabelRectangle({ columns, rows, free }: LabelGrid): Rectangle {
  const heights = new Int32Array(columns);
  const stack = new Int32Array(columns + 1);
  let best: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  for (let row = 0; row < rows; row++) {
    const start = row * columns;
    for (let column = 0; column < columns; column++) {
      heights[column] = free[start + column] === 1 ? heights[column] + 1 : 0;
    }
    const found = largestHistogramRectangle(heights, stack);
    if (found.width * found.height > best.width * best.height) {
      best = { ...found, y: row - found.height + 1 };
    }
  }
  return best;
}

/** The largest rectangle in a histogram. `stack` is a buffer, which may be reused. */
export function largestHistogramRectangle(
  heights: ArrayLike<number>,
  stack: Int32Array = new Int32Array(heights.length + 1),
): Rectangle {
  const best: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  let depth = 0;
  for (let column = 0; column <= heights.length; column++) {
    const current = column < heights.length ? heights[column] : 0;
    while (depth > 0 && current < heights[stack[depth - 1]]) {
      const height = heights[stack[--depth]];
      const x = depth === 0 ? 0 : stack[depth - 1] + 1;
      const width = column - x;
      if (width * height > best.width * best.height) {
        best.x = x;
        best.width = width;
        best.height = height;
      }
    }
    stack[depth++] = column;
  }
  return best;
}

function labelFontSize({ width, height }: Rectangle, name: string): number {
  return Math.min((width / name.length) * 2, height / 3);
}
