import { PanEvent, ZoomEvent } from "../session/events/inputEvents";
import type { MatchContext } from "../session/MatchContext";
import type { Layer } from "./Layer";

/** In pixels. Smaller land is easily lost among hundreds of others. */
const MIN_WIDTH = 16;
const GOOD_SCALE = 4;
/** Time to see where on the map one is, and for others to move the camera first. */
const PAUSE_TICKS = 5;
/** In pixels. A click that trembles pushes the map a little, too. */
const MIN_PUSH = 10;

/**
 * Shows the players their land when the match begins, if the whole map is in view and theirs
 * is but a dot on it. Once they have moved the map themselves, the camera is their own.
 */
export class FirstLook implements Layer {
  private isOver = false;
  private pushedX = 0;
  private pushedY = 0;

  constructor(private readonly match: MatchContext) {}

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(PanEvent, this.onPan, signal);
    eventBus.on(ZoomEvent, this.onZoom, signal);
  }

  private readonly onPan = ({ deltaX, deltaY }: PanEvent): void => {
    this.pushedX += deltaX;
    this.pushedY += deltaY;
    this.isOver ||= Math.hypot(this.pushedX, this.pushedY) >= MIN_PUSH;
  };

  private readonly onZoom = (): void => {
    this.isOver = true;
  };

  tick(): void {
    if (this.isOver) return;
    const { game, transformHandler } = this.match;
    if (game.ticks() < game.config().numSpawnPhaseTurns() + PAUSE_TICKS) return;
    const me = game.myPlayer();
    const place = me?.nameLocation();
    if (!me?.isAlive() || !place) return;
    this.isOver = true;
    const width = Math.sqrt(me.numTilesOwned()) * transformHandler.scale;
    if (width >= MIN_WIDTH) return;
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (isStill) transformHandler.lookAt(place, GOOD_SCALE);
    else transformHandler.flyTo(place, GOOD_SCALE);
  }
}
