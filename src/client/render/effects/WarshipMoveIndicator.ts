/*
 * Draws four arrowheads around a point, closing in on it and fading out over 800 ms. The effect
 * ends by time alone, so its owner only has to call `render` until it answers false.
 */
import type { TransformHandler } from "../../session/camera/TransformHandler";
import { type MapPoint, type ScreenEffect, zoomFactor } from "./ScreenEffect";

const DURATION_MS = 800;
const START_RADIUS = 13;
const CHEVRON_SIZE = 5;

/** Four arrowheads that move towards the place to which the player has sent a warship. */
export class WarshipMoveIndicator implements ScreenEffect {
  private lifeTime = 0;

  constructor(
    private readonly camera: TransformHandler,
    private readonly place: MapPoint,
  ) {}

  render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    this.lifeTime += elapsed;
    if (this.lifeTime >= DURATION_MS) return false;
    const progress = this.lifeTime / DURATION_MS;
    const zoom = zoomFactor(this.camera);
    const size = CHEVRON_SIZE * zoom;
    // At zoom 1 the distance shrinks from 13 pixels to nearly 3.9, so the arrowheads stop short of
    // the centre.
    const radius = START_RADIUS * zoom * (1 - 0.7 * progress);

    // Left set on the context, so the caller has to save and restore around this call.
    context.globalAlpha = 1 - progress;
    context.strokeStyle = "#ff0000";
    context.lineWidth = 2 * zoom;
    context.lineCap = "round";
    context.lineJoin = "round";
    const { x, y } = this.camera.worldToScreenCoordinates(this.place);
    context.beginPath();
    // Each pass draws one vertical and one horizontal arrowhead. With radius 13 and size 5, the
    // tip lies 11 pixels from the centre and the open ends 16, so they point inwards.
    for (const side of [-1, 1]) {
      const tip = side * (radius - 0.4 * size);
      const end = side * (radius + 0.6 * size);
      context.moveTo(x - size, y + end);
      context.lineTo(x, y + tip);
      context.lineTo(x + size, y + end);
      context.moveTo(x + end, y - size);
      context.lineTo(x + tip, y);
      context.lineTo(x + end, y + size);
    }
    context.stroke();
    return true;
  }
}
