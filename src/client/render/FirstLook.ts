import type { MatchContext } from "../session/MatchContext";
import type { Layer } from "./Layer";

/** In pixels. Smaller land is easily lost among hundreds of others. */
const LEAST_WIDTH = 16;
const GOOD_SCALE = 4;
/** Time to see where on the map one is, and for others to move the camera first. */
const PAUSE_TICKS = 5;

/**
 * Shows the players their land when the match begins, if the whole map is in view and theirs
 * is but a dot on it. From then on the camera is their own.
 */
export class FirstLook implements Layer {
  private isOver = false;

  constructor(private readonly match: MatchContext) {}

  tick(): void {
    if (this.isOver) return;
    const { game, transformHandler } = this.match;
    if (game.ticks() < game.config().numSpawnPhaseTurns() + PAUSE_TICKS) return;
    const me = game.myPlayer();
    const place = me?.nameLocation();
    if (!me?.isAlive() || !place) return;
    this.isOver = true;
    const width = Math.sqrt(me.numTilesOwned()) * transformHandler.scale;
    if (width >= LEAST_WIDTH) return;
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (isStill) transformHandler.lookAt(place, GOOD_SCALE);
    else transformHandler.flyTo(place, GOOD_SCALE);
  }
}
