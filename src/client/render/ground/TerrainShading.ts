import type { GameView } from "../../session/view/GameView";
import type { SeaDepth } from "../theme/Theme";
import { type Shade, shadeLand, shadeSea } from "./shadeTerrain";

interface ShadeCanvas {
  readonly cell: number;
  readonly context: CanvasRenderingContext2D;
}

/** The light on the mountains and the depth of the sea, ready to be laid over the ground. */
export class TerrainShading {
  private readonly land: ShadeCanvas;
  private readonly sea: ShadeCanvas;

  constructor(game: GameView, seaDepth: SeaDepth) {
    this.land = createCanvas(shadeLand(game));
    this.sea = createCanvas(shadeSea(game, seaDepth));
  }

  /** No mountain is left where the land has sunk. */
  flatten(x: number, y: number): void {
    const { context, cell } = this.land;
    context.clearRect(Math.floor(x / cell), Math.floor(y / cell), 1, 1);
  }

  /** Over a part of a picture with a pixel for each tile. */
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
    for (const { cell, context: shade } of [this.sea, this.land]) {
      const { canvas } = shade;
      context.drawImage(canvas, 0, 0, canvas.width * cell, canvas.height * cell);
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
