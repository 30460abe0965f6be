import type { Fx } from "./Fx";
import type { SpriteFx } from "./SpriteFx";

/** Fades another effect in and out. */
export class FadeFx implements Fx {
  /** The effect is opaque between `fadeIn` and `fadeOut`, two fractions of its duration. */
  constructor(
    private readonly fxToFade: SpriteFx,
    private readonly fadeIn: number,
    private readonly fadeOut: number,
  ) {}

  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean {
    const progress = this.fxToFade.getElapsedTime() / this.fxToFade.getDuration();
    context.save();
    context.globalAlpha = fadeCurve(progress, this.fadeIn, this.fadeOut);
    const isAlive = this.fxToFade.renderTick(elapsed, context);
    context.restore();
    return isAlive;
  }
}

/** The opacity at `progress`, a fraction of the whole duration. */
export function fadeCurve(progress: number, fadeIn = 0.3, fadeOut = 0.7): number {
  if (progress < fadeIn) return (progress / fadeIn) ** 2;
  if (progress < fadeOut) return 1;
  return 1 - ((progress - fadeOut) / (1 - fadeOut)) ** 2;
}
