/*
 * Draws one circle per tick, whose radius and transparency grow with the share of the duration
 * that has passed.
 */
import type { Fx } from "./Fx";

/** A white ring that grows and fades. */
export class ShockwaveFx implements Fx {
  private lifeTime = 0;

  constructor(
    private readonly x: number,
    private readonly y: number,
    private readonly duration: number,
    private readonly maxRadius: number,
  ) {}

  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean {
    this.lifeTime += elapsed;
    if (this.lifeTime >= this.duration) return false;

    // Halfway, after 750 of 1500 ms, the ring has half of `maxRadius` and an alpha of 0.5.
    const progress = this.lifeTime / this.duration;
    context.beginPath();
    context.arc(this.x, this.y, progress * this.maxRadius, 0, 2 * Math.PI);
    context.strokeStyle = `rgba(255, 255, 255, ${1 - progress})`;
    context.lineWidth = 0.5;
    context.stroke();
    return true;
  }
}
