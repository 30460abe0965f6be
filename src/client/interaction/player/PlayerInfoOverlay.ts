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
import { Attitude } from "./Attitude";
import { renderPlayerInfo, renderShipInfo } from "./tileInfo";

/** Every look at a player costs the simulation a question. */
const MOUSE_LOOKUP_MS = 100;
const SHIP_REACH = 50;

/** Tells whose land or ship lies under the pointer. */
@customElement("player-info-overlay")
export class PlayerInfoOverlay extends MatchElement {
  @state() private player: PlayerView | null = null;
  @state() private unit: UnitView | null = null;
  @state() private barOffset = 0;
  private flag: HTMLElement | null = null;
  private lastMouseUpdate = 0;
  private nextLookup: ReturnType<typeof setTimeout> | undefined;
  private readonly attitude = new Attitude(() => this.requestUpdate());
  private readonly bars = new TopBarOffset((pixels) => {
    this.barOffset = pixels;
  });

  protected override forgetMatch(): void {
    this.hide();
    this.attitude.forget();
    this.lastMouseUpdate = 0;
    clearTimeout(this.nextLookup);
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    this.bars.listen(eventBus, signal);
    eventBus.on(MouseMoveEvent, this.followMouse, signal);
    eventBus.on(ContextMenuEvent, ({ x, y }) => this.maybeShow(x, y), signal);
    eventBus.on(TapEvent, ({ x, y }) => this.maybeShow(x, y), signal);
    eventBus.on(CloseRadialMenuEvent, this.hide, signal);
  }

  /** Never too often, but always where the mouse comes to rest. */
  private readonly followMouse = ({ x, y }: MouseMoveEvent): void => {
    clearTimeout(this.nextLookup);
    const wait = this.lastMouseUpdate + MOUSE_LOOKUP_MS - performance.now();
    if (wait > 0) {
      this.nextLookup = setTimeout(() => this.followMouse({ x, y }), wait);
    } else if (isMapAt(x, y)) {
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
    if (this.player || this.unit) this.requestUpdate();
  }

  readonly hide = (): void => {
    this.player = null;
    this.unit = null;
  };

  maybeShow(x: number, y: number): void {
    const previous = this.player;
    this.hide();
    if (!this.match) return;
    const { game, transformHandler } = this.match;
    const cell = transformHandler.screenToWorldCoordinates(x, y);
    if (!game.isValidCoord(cell.x, cell.y)) return;
    const tile = game.ref(cell.x, cell.y);
    this.player = game.playerOrNull(game.ownerID(tile));
    if (this.player) {
      void this.attitude.ask(this.player);
      if (this.player !== previous) this.flag = flagOf(this.player);
    } else if (game.isWater(tile)) {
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
        ${player && renderPlayerInfo(match.game, player, this.attitude, flag)}
        ${unit && renderShipInfo(match.game, unit)}
      </div>
    `;
  }
}

/** Nobody asks about the land under a panel. */
function isMapAt(x: number, y: number): boolean {
  return document.elementFromPoint(x, y)?.localName === "canvas";
}

function flagOf({ cosmetics: { flag } }: PlayerView): HTMLElement | null {
  return flag ? createFlag(flag) : null;
}

function nearestShip(game: GameView, tile: TileRef): UnitView | null {
  let nearest: UnitView | null = null;
  let shortest = SHIP_REACH ** 2;
  for (const ship of game.units(UnitType.Warship, UnitType.TradeShip, UnitType.TransportShip)) {
    const distance = game.euclideanDistSquared(ship.tile(), tile);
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
