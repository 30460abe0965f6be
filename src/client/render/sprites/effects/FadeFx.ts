import type { Fx } from "./Fx";
import type { SpriteFx } from "./SpriteFx";

/** Lets another effect appear and vanish softly. */
export class FadeFx implements Fx {
  /** The effect is fully there between the two fractions of its duration. */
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

/** The opacity at a fraction of the whole time. */
export function fadeCurve(progress: number, fadeIn = 0.3, fadeOut = 0.7): number {
  if (progress < fadeIn) return (progress / fadeIn) ** 2;
  if (progress < fadeOut) return 1;
  return 1 - ((progress - fadeOut) / (1 - fadeOut)) ** 2;
}
