import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { SeaDepth } from "../../session/colors/Theme";
import { type Shade, shadeLand, shadeSea } from "./shadeTerrain";

interface ShadeCanvas {
  /** The side of a pixel, in tiles. */
  readonly cell: number;
  readonly context: CanvasRenderingContext2D;
}

/** Draws light on mountains and the depth of the sea over the terrain. */
export class TerrainShading {
  private sea: ShadeCanvas | null = null;
  private land: ShadeCanvas | null = null;

  /** Paints in several steps, because a whole map takes longer than a frame. */
  *paint(map: ReadonlyGameMap, seaDepth: SeaDepth): Generator<void> {
    this.sea = createCanvas(yield* shadeSea(map, seaDepth));
    yield;
    this.land = createCanvas(yield* shadeLand(map));
    yield;
  }

  /** Removes the light at a tile that has turned from land into water. */
  flatten(x: number, y: number): void {
    if (!this.land) return;
    const { context, cell } = this.land;
    context.clearRect(Math.floor(x / cell), Math.floor(y / cell), 1, 1);
  }

  /** Draws over a part of the terrain. The context has one pixel per tile. */
  readonly drawTo = (
    context: CanvasRenderingContext2D,
    x: number,
    y: number,
    width: number,
    height: number,
  ): void => {
    context.save();
    context.beginPath();
    context.rect(x, y, width, height);
    context.clip();
    for (const shade of [this.sea, this.land]) {
      if (!shade) continue;
      const { canvas } = shade.context;
      context.drawImage(canvas, 0, 0, canvas.width * shade.cell, canvas.height * shade.cell);
    }
    context.restore();
  };
}

function createCanvas({ cell, width, pixels }: Shade): ShadeCanvas {
  const image = new ImageData(pixels, width);
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = image.height;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("2d context not supported");
  context.putImageData(image, 0, 0);
  return { cell, context };
}
