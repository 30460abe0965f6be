import type { TransformHandler } from "../../session/camera/TransformHandler";
import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";
import { type MapPoint, middleOf, type ScreenEffect } from "./ScreenEffect";

const FADE_MS = 150;
const BASE_ALPHA = 0.9;
/** In tiles per second. */
const ROTATION_SPEED = 20;
/** How many tiles wider the outer ring is when it appears. */
const EXTRA_START_RADIUS = 20;

/** Two rings that show the inner and the outer radius of a blast, in tiles. */
export class NukeAreaRing implements ScreenEffect {
  private readonly outerDash: number;
  private rotation = 0;
  private hasEnded = false;
  /** Milliseconds since the rings appeared, or since they began to fade out. */
  private lifeTime = 0;

  constructor(
    private readonly camera: TransformHandler,
    private readonly place: MapPoint,
    private readonly inner: number,
    private readonly outer: number,
  ) {
    this.outerDash = (Math.PI / Math.max(1, Math.floor(outer / 3))) * outer;
  }

  end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.lifeTime = 0;
  }

  render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    this.lifeTime += elapsed;
    if (this.hasEnded && this.lifeTime >= FADE_MS) return false;
    this.rotation += (ROTATION_SPEED * elapsed) / 1000;
    const progress = Math.min(1, this.lifeTime / FADE_MS);
    const presence = this.hasEnded ? 1 - progress : progress;
    const alpha = BASE_ALPHA * presence;
    const { scale } = this.camera;
    const { x, y } = this.camera.worldToScreenCoordinates(this.place);

    context.strokeStyle = `rgba(255, 0, 0, ${alpha})`;
    context.fillStyle = `rgba(255, 0, 0, ${Math.max(0, alpha - 0.6)})`;
    context.lineWidth = 1;
    context.beginPath();
    context.arc(x, y, ((this.inner * (1 + presence)) / 2) * scale, 0, 2 * Math.PI);
    context.stroke();
    context.fill();

    context.lineWidth = Math.max(2, scale);
    context.setLineDash([this.outerDash * scale, this.outerDash * scale]);
    context.lineDashOffset = this.rotation * scale;
    context.beginPath();
    context.arc(x, y, (this.outer + EXTRA_START_RADIUS * (1 - presence)) * scale, 0, 2 * Math.PI);
    context.stroke();
    return true;
  }
}

/** Marks the place where a bomb of the player or of a teammate will fall. */
export class NukeArea extends NukeAreaRing {
  constructor(
    camera: TransformHandler,
    game: GameView,
    private readonly bomb: UnitView,
  ) {
    const tile = bomb.targetTile();
    if (tile === undefined) throw new Error("NukeArea requires a target tile");
    const { inner, outer } = game.config().nukeMagnitudes(bomb.type());
    super(camera, middleOf(game.cell(tile)), inner, outer);
  }

  override render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    if (!this.bomb.isActive()) this.end();
    return super.render(context, elapsed);
  }
}
