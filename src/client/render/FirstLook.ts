import { PanEvent, ZoomEvent } from "../session/events/inputEvents";
import type { MatchContext } from "../session/MatchContext";
import type { Layer } from "./Layer";

/** In pixels. Land that is narrower than this is hard to find among that of other players. */
const MIN_WIDTH = 16;
const GOOD_SCALE = 4;
/** Ticks after the spawn phase in which the camera stays, so that the player sees the whole map. */
const PAUSE_TICKS = 5;
/** In pixels. A click can drag the map by a few pixels, too. */
const MIN_DRAG = 10;

/**
 * Moves the camera to the player's land when the match begins, if that land is only a dot on
 * the screen. Does nothing once the player has dragged or zoomed the map.
 */
export class FirstLook implements Layer {
  private isDone = false;
  private draggedX = 0;
  private draggedY = 0;

  constructor(private readonly match: MatchContext) {}

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(PanEvent, this.onPan, signal);
    eventBus.on(ZoomEvent, this.onZoom, signal);
  }

  private readonly onPan = ({ deltaX, deltaY }: PanEvent): void => {
    this.draggedX += deltaX;
    this.draggedY += deltaY;
    this.isDone ||= Math.hypot(this.draggedX, this.draggedY) >= MIN_DRAG;
  };

  private readonly onZoom = (): void => {
    this.isDone = true;
  };

  tick(): void {
    if (this.isDone) return;
    const { game, transformHandler } = this.match;
    if (game.ticks() < game.config().numSpawnPhaseTurns() + PAUSE_TICKS) return;
    const me = game.myPlayer();
    const place = me?.nameLocation();
    if (!me?.isAlive() || !place) return;
    this.isDone = true;
    const width = Math.sqrt(me.numTilesOwned()) * transformHandler.scale;
    if (width >= MIN_WIDTH) return;
    const prefersReducedMotion = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (prefersReducedMotion) transformHandler.lookAt(place, GOOD_SCALE);
    else transformHandler.flyTo(place, GOOD_SCALE);
  }
}
