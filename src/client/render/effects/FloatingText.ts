import type { TransformHandler } from "../../session/camera/TransformHandler";
import type { MapPoint, ScreenEffect } from "./ScreenEffect";

/** In tiles. */
const FONT_SIZE = 8;
/** Pixels per tile. At a smaller scale the text is too small to read. */
const MIN_SCALE = 1.1;

/** A text that rises over the map and fades. */
export class FloatingText implements ScreenEffect {
  private lifeTime = 0;

  constructor(
    private readonly camera: TransformHandler,
    private readonly place: MapPoint,
    private readonly text: string,
    private readonly duration: number,
    /** In tiles, over the whole duration. */
    private readonly riseDistance: number,
  ) {}

  render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    this.lifeTime += elapsed;
    if (this.lifeTime >= this.duration) return false;
    const { scale } = this.camera;
    if (scale < MIN_SCALE) return true;
    const progress = this.lifeTime / this.duration;
    const { x, y } = this.camera.worldToScreenCoordinates(this.place);
    context.globalAlpha = 1 - progress;
    context.fillStyle = "white";
    context.font = `${Math.round(FONT_SIZE * scale)}px Overpass, sans-serif`;
    context.textAlign = "center";
    context.fillText(this.text, Math.round(x), y - progress * this.riseDistance * scale);
    return true;
  }
}
