import type { TileRef } from "../../../protocol/match/terrain";
import type { Color } from "../../session/colors/Color";

/** Blocks measure 2 ** 6 = 64 tiles on each side. */
const BLOCK_BITS = 6;
const BLOCK_ROWS_PER_STEP = 2;

/** A pixel as one number of an image buffer. Browsers only run on little-endian machines. */
export function packPixel({ r, g, b }: Color, alpha: number): number {
  return ((alpha << 24) | (b << 16) | (g << 8) | r) >>> 0;
}

/** An image with one pixel per tile. */
export class MapImage {
  readonly pixels: Uint32Array;
  readonly data: ImageData;

  constructor(width: number, height: number) {
    this.data = new ImageData(width, height);
    this.pixels = new Uint32Array(this.data.data.buffer);
  }
}

export type FinishPart = (
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
) => void;

/**
 * A canvas with one pixel per tile. Copying a whole image to it takes long, so only the stale
 * blocks are copied: those marked as changed since the last copy.
 */
export class MapCanvas {
  readonly canvas = document.createElement("canvas");
  readonly context: CanvasRenderingContext2D;
  private readonly columns: number;
  private readonly stale: Uint8Array;
  private hasStale = false;

  constructor(
    private readonly width: number,
    private readonly height: number,
    options?: CanvasRenderingContext2DSettings,
    /** Draws over each part of the image after it was copied. */
    private readonly finish?: FinishPart,
  ) {
    this.canvas.width = width;
    this.canvas.height = height;
    const context = this.canvas.getContext("2d", options);
    if (!context) throw new Error("2d context not supported");
    this.context = context;
    this.columns = blockOf(width - 1) + 1;
    this.stale = new Uint8Array(this.columns * (blockOf(height - 1) + 1));
  }

  markStale(tile: TileRef): void {
    const row = (tile / this.width) | 0;
    this.stale[blockOf(row) * this.columns + blockOf(tile - row * this.width)] = 1;
    this.hasStale = true;
  }

  markAllStale(): void {
    this.stale.fill(1);
    this.hasStale = true;
  }

  /** Copies the stale blocks that touch a rectangle of tiles. `right` and `bottom` are included. */
  copy(image: MapImage, left = 0, top = 0, right = this.width - 1, bottom = this.height - 1): void {
    if (!this.hasStale || left > right || top > bottom) return;
    for (let row = blockOf(top); row <= blockOf(bottom); row++) {
      let start = -1;
      // One column more than needed, to copy a run of blocks that reaches the last column.
      for (let column = blockOf(left); column <= blockOf(right) + 1; column++) {
        const block = row * this.columns + column;
        const isStale = column <= blockOf(right) && this.stale[block] === 1;
        if (isStale) {
          this.stale[block] = 0;
          if (start < 0) start = column;
        } else if (start >= 0) {
          this.copyBlocks(image, row, start, column);
          start = -1;
        }
      }
    }
    this.hasStale = this.stale.includes(1);
  }

  /** Copies in several steps, because a whole map takes longer than a frame. */
  *copyInSteps(image: MapImage): Generator<void> {
    for (let top = 0; top < this.height; top += BLOCK_ROWS_PER_STEP << BLOCK_BITS) {
      const bottom = Math.min(top + (BLOCK_ROWS_PER_STEP << BLOCK_BITS), this.height) - 1;
      this.copy(image, 0, top, this.width - 1, bottom);
      yield;
    }
  }

  private copyBlocks({ data }: MapImage, row: number, start: number, end: number): void {
    const x = start << BLOCK_BITS;
    const y = row << BLOCK_BITS;
    const width = (end - start) << BLOCK_BITS;
    const height = 1 << BLOCK_BITS;
    this.context.putImageData(data, 0, 0, x, y, width, height);
    this.finish?.(this.context, x, y, width, height);
  }

  /** Expects a context in map coordinates, in which the middle of the map is (0, 0). */
  drawTo(context: CanvasRenderingContext2D): void {
    const { width, height } = this;
    context.drawImage(this.canvas, -width / 2, -height / 2, width, height);
  }
}

function blockOf(coordinate: number): number {
  return coordinate >> BLOCK_BITS;
}
