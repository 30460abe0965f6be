/*
 * Draws two dashed circles around one point of the map, turning against each other, until they are
 * ended and fade out. The base class keeps the size, the rotation and the fade. The subclass takes
 * its place once from a ship's target tile, then checks the ship before each frame and calls `end`
 * when the ship is gone or turns back. `render` answers false when the fade is over, and the
 * caller must then drop the effect.
 */
import type { TransformHandler } from "../../session/camera/TransformHandler";
import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";
import { type MapPoint, middleOf, type ScreenEffect, zoomFactor } from "./ScreenEffect";

const FADE_OUT_MS = 150;
const BASE_ALPHA = 0.9;
/** In pixels per second, along the inner ring. */
const ROTATION_SPEED = 20;
const SHADOW_OFFSET = 2;

/** Two dashed rings that turn in opposite directions. */
export class TargetRing implements ScreenEffect {
  private readonly outerRadius: number;
  private readonly outerDash: number;
  private rotation = 0;
  private hasEnded = false;
  private fadeTime = 0;

  constructor(
    private readonly camera: TransformHandler,
    private readonly place: MapPoint,
    private readonly radius: number,
  ) {
    // A radius of 10 gives an outer radius of 16. Half of that circumference is about 50.3, so
    // each arc is about 40.3 long, and two arcs with two gaps close the circle without a seam.
    this.outerRadius = 2 * radius - 4;
    // Two arcs, with gaps of ten pixels.
    this.outerDash = Math.PI * this.outerRadius - 10;
  }

  end(): void {
    this.hasEnded = true;
  }

  render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    // The fade clock stands still until `end` is called. After 75 ms of fading the alpha is 0.9 *
    // 0.5 = 0.45.
    if (this.hasEnded) this.fadeTime += elapsed;
    if (this.fadeTime >= FADE_OUT_MS) return false;
    this.rotation += (ROTATION_SPEED * elapsed) / 1000;
    const zoom = zoomFactor(this.camera);
    const center = this.camera.worldToScreenCoordinates(this.place);
    const x = Math.round(center.x);
    const y = Math.round(center.y);

    context.strokeStyle = `rgba(255, 0, 0, ${BASE_ALPHA * (1 - this.fadeTime / FADE_OUT_MS)})`;
    context.lineWidth = 2;
    context.setLineDash([8 * zoom, 8 * zoom]);
    context.lineDashOffset = this.rotation * zoom;
    strokeCircle(context, x, y, this.radius * zoom);

    context.lineWidth = 4 * zoom;
    context.setLineDash([this.outerDash * zoom, 10 * zoom]);
    // The opposite sign turns this ring backwards, at half the offset speed of the inner one.
    context.lineDashOffset = (-this.rotation / 2) * zoom;
    strokeCircle(context, x, y, this.outerRadius * zoom);
    context.strokeStyle = "rgba(0, 0, 0, 0.2)";
    strokeCircle(context, x, y + SHADOW_OFFSET, this.outerRadius * zoom);
    return true;
  }
}

function strokeCircle(context: CanvasRenderingContext2D, x: number, y: number, radius: number) {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.stroke();
}

/** Marks the place where a transport ship of the player will land. */
export class NavalTarget extends TargetRing {
  constructor(
    camera: TransformHandler,
    game: GameView,
    private readonly ship: UnitView,
  ) {
    // The tile is read from the parameter, because `this.ship` cannot be used before `super` has
    // run.
    const tile = ship.targetTile();
    if (tile === undefined) throw new Error("NavalTarget requires a target tile");
    super(camera, middleOf(game.cell(tile)), 10);
  }

  override render(context: CanvasRenderingContext2D, elapsed: number): boolean {
    // Calling `end` again on later frames is harmless, since it only sets a flag.
    if (!this.ship.isActive() || this.ship.retreating()) this.end();
    return super.render(context, elapsed);
  }
}
