/*
 * Looks up what is under the pointer and shows either the land's owner or, on unowned water, the
 * nearest ship. Mouse moves pass through a rate limit in `followMouse`, while taps and context
 * menus call `maybeShow` directly. The found player or ship stays until the next lookup, a `hide`,
 * or a tick that finds it dead or inactive.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { MatchElement } from "../../hud/panel/MatchElement";
import { TopBarOffset } from "../../hud/state/TopBarOffset";
import { createFlag } from "../../render/names/NameLabel";
import { ContextMenuEvent, MouseMoveEvent, TapEvent } from "../../session/events/inputEvents";
import { CloseRadialMenuEvent } from "../../session/events/screenEvents";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import { PlayerRelations } from "./PlayerRelations";
import { renderPlayerInfo, renderShipInfo } from "./tileInfo";

/** The shortest time between two lookups, since each sends a query to the simulation. */
const MIN_LOOKUP_INTERVAL_MS = 100;
/** The largest distance from the pointer to a ship, in tiles. */
const MAX_SHIP_DISTANCE = 50;

/** Shows the owner of the land or ship under the pointer. */
@customElement("player-info-overlay")
export class PlayerInfoOverlay extends MatchElement {
  @state() private player: PlayerView | null = null;
  @state() private unit: UnitView | null = null;
  @state() private barOffset = 0;
  /**
   * Kept between renders, so that the flag element isn't built again on each tick.
   */
  private flag: HTMLElement | null = null;
  /**
   * On the clock of `performance.now()`, in milliseconds. The value 0 lets the first move of a
   * match through without waiting for an earlier lookup.
   */
  private lastMouseUpdate = 0;
  private nextLookup: ReturnType<typeof setTimeout> | undefined;
  /**
   * The relations arrive later than the player, so the panel is drawn again when they do.
   */
  private readonly relations = new PlayerRelations(() => this.requestUpdate());
  private readonly bars = new TopBarOffset((pixels) => {
    this.barOffset = pixels;
  });

  protected override resetForMatch(): void {
    this.hide();
    this.relations.forget();
    this.lastMouseUpdate = 0;
    // A lookup still waiting would otherwise run in the new match with an old pointer position.
    clearTimeout(this.nextLookup);
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    this.bars.listen(eventBus, signal);
    eventBus.on(MouseMoveEvent, this.followMouse, signal);
    eventBus.on(ContextMenuEvent, ({ x, y }) => this.maybeShow(x, y), signal);
    eventBus.on(TapEvent, ({ x, y }) => this.maybeShow(x, y), signal);
    eventBus.on(CloseRadialMenuEvent, this.hide, signal);
  }

  /** Limits the number of lookups. The timer looks up the mouse's last position. */
  private readonly followMouse = ({ x, y }: MouseMoveEvent): void => {
    // Each move replaces the waiting timer, so at most one is pending and it holds the latest
    // position.
    clearTimeout(this.nextLookup);
    // After a lookup at 1000, a move at 1040 gives 1000 + 100 - 1040 = 60, so the timer runs at
    // about 1100. There the wait is 0 and the lookup happens.
    const wait = this.lastMouseUpdate + MIN_LOOKUP_INTERVAL_MS - performance.now();
    if (wait > 0) {
      this.nextLookup = setTimeout(() => this.followMouse({ x, y }), wait);
    } else if (isMapAt(x, y)) {
      // Set only for a real lookup. A pointer over a panel neither starts a new interval nor
      // changes what is shown.
      this.lastMouseUpdate = performance.now();
      this.maybeShow(x, y);
    }
  };

  destroy(): void {
    clearTimeout(this.nextLookup);
    this.hide();
  }

  tick(): void {
    if (!this.unit?.isActive()) this.unit = null;
    if (!this.player?.isAlive()) this.player = null;
    // The views change their content in place, which Lit can't notice, so troops and the like need
    // an explicit redraw.
    if (this.player || this.unit) this.requestUpdate();
  }

  readonly hide = (): void => {
    this.player = null;
    this.unit = null;
  };

  maybeShow(x: number, y: number): void {
    // Remembered before `hide` clears it. Clearing first means that each early return below leaves
    // the panel empty, and Lit draws just the final state, so the same player doesn't flicker.
    const previous = this.player;
    this.hide();
    if (!this.match) return;
    const { game, transformHandler } = this.match;
    const cell = transformHandler.screenToWorldCoordinates(x, y);
    if (!game.isValidCoord(cell.x, cell.y)) return;
    const tile = game.ref(cell.x, cell.y);
    this.player = game.playerOrNull(game.ownerID(tile));
    if (this.player) {
      // Not awaited: the player appears at once, and the relations follow through the callback.
      void this.relations.load(this.player);
      if (this.player !== previous) this.flag = flagOf(this.player);
    } else if (game.isWater(tile)) {
      // Reached only if nobody owns the tile.
      this.unit = nearestShip(game, tile);
    }
  }

  override render(): TemplateResult | typeof nothing {
    const { match, player, unit, flag } = this;
    if (!match || !(player || unit)) return nothing;
    return html`
      <div
        dir="ltr"
        class="hud-panel player-info"
        style="--bars: ${this.barOffset}px"
        @click=${this.hide}
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        ${player && renderPlayerInfo(match.game, player, this.relations, flag)}
        ${unit && renderShipInfo(match.game, unit)}
      </div>
    `;
  }
}

/** False where a panel covers the map. */
function isMapAt(x: number, y: number): boolean {
  // Asks for the topmost element at the point. Outside the window there is none, which also gives
  // false.
  return document.elementFromPoint(x, y)?.localName === "canvas";
}

function flagOf({ cosmetics: { flag } }: PlayerView): HTMLElement | null {
  return flag ? createFlag(flag) : null;
}

function nearestShip(game: GameView, tile: TileRef): UnitView | null {
  let nearest: UnitView | null = null;
  // Squared distances are compared, which saves the square root: 50 tiles become 2500. A ship 30
  // tiles across and 30 down has 900 + 900 = 1800 and qualifies.
  let shortest = MAX_SHIP_DISTANCE ** 2;
  for (const ship of game.units(UnitType.Warship, UnitType.TradeShip, UnitType.TransportShip)) {
    const distance = game.euclideanDistSquared(ship.tile(), tile);
    // `shortest` shrinks with each hit. Of two ships at the same distance, the first one stays.
    if (!ship.isActive() || distance >= shortest) continue;
    nearest = ship;
    shortest = distance;
  }
  return nearest;
}

declare global {
  interface HTMLElementTagNameMap {
    "player-info-overlay": PlayerInfoOverlay;
  }
}
