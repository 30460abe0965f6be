/*
 * Plans explosions on a timeline, starts each when its delay is over and draws it until it ends.
 * Each `renderTick` first updates the timeline, which adds to the shared list of explosions, then
 * draws that list.
 */
import type { ReadonlyGameMap } from "../../../../simulation/board/ReadonlyGameMap";
import type { AnimatedSpriteLoader } from "./AnimatedSpriteLoader";
import type { Fx } from "./Fx";
import { FxTimeline } from "./FxTimeline";
import { FxType } from "./fxSprites";
import { SpriteFx } from "./SpriteFx";

/** Delays are in milliseconds, distances in tiles. */
const explosionPlan = [
  { delay: 0, dx: 0, dy: 0 },
  { delay: 80, dx: 4, dy: -6 },
  { delay: 160, dx: -6, dy: 4 },
];

/** Several explosions, one after the other, where a warship sinks. */
export class ShipSinkFx implements Fx {
  private readonly timeline = new FxTimeline();
  private explosions: SpriteFx[] = [];

  constructor(
    loader: AnimatedSpriteLoader,
    x: number,
    y: number,
    game: Pick<ReadonlyGameMap, "isValidCoord">,
  ) {
    for (const { delay, dx, dy } of explosionPlan) {
      // An explosion outside the map gets no task, so `isComplete` doesn't wait for it.
      if (!game.isValidCoord(x + dx, y + dy)) continue;
      this.timeline.add(delay, () => {
        this.explosions.push(new SpriteFx(loader, x + dx, y + dy, FxType.UnitExplosion));
      });
    }
  }

  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean {
    this.timeline.update(elapsed);
    this.explosions = this.explosions.filter((fx) => fx.renderTick(elapsed, context));
    // Explosions that are still to come keep the effect alive even while none is on screen.
    return this.explosions.length > 0 || !this.timeline.isComplete();
  }
}
