/*
 * Keeps one list of screen effects, which game ticks and warship orders fill and which the render
 * pass draws and empties. `tick` turns new units into target markers and recent bonus or conquest
 * updates into floating numbers; `init` must run before warship orders leave a marker. While the
 * player has effects switched off, nothing is drawn or removed, but the update reader and the
 * frame clock still move on, so that no backlog builds up in them.
 */
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import { isTabHidden } from "../../session/device/deviceProfile";
import { MoveWarshipIntentEvent } from "../../session/events/intentEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { LoggedUpdates } from "../../session/view/RecordLog";
import type { UnitView } from "../../session/view/UnitView";
import type { Layer } from "../Layer";
import { FloatingText } from "./FloatingText";
import { NavalTarget } from "./NavalTarget";
import { NukeArea } from "./NukeArea";
import { createRecentUpdatesReader } from "./recentUpdates";
import { type MapPoint, middleOf, type ScreenEffect } from "./ScreenEffect";
import { WarshipMoveIndicator } from "./WarshipMoveIndicator";

/** How many effects may wait while the player has switched them off. */
const MAX_WAITING = 20;

/** Markers for the targets of the player's ships and bombs, and numbers for what the player won. */
export class UILayer implements Layer {
  /** Oldest first. */
  private readonly effects: ScreenEffect[] = [];
  private readonly readUpdates: ReturnType<typeof createRecentUpdatesReader>;
  private lastRefresh = performance.now();

  constructor(private readonly match: MatchContext) {
    this.readUpdates = createRecentUpdatesReader(match.game);
  }

  /**
   * The effects convert map places to screen pixels themselves, so the canvas must not be
   * transformed for them.
   */
  shouldTransform(): boolean {
    return false;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(MoveWarshipIntentEvent, this.onMoveWarship, signal);
  }

  private readonly onMoveWarship = ({ tile }: MoveWarshipIntentEvent): void => {
    const { game, transformHandler, userSettings } = this.match;
    // The limit counts only while effects are off, because `renderLayer` then removes nothing and
    // the list would grow with each order.
    if (this.effects.length >= MAX_WAITING && !userSettings.fxLayer()) return;
    const place = middleOf(game.cell(tile));
    this.effects.push(new WarshipMoveIndicator(transformHandler, place));
  };

  tick(): void {
    // Read before the setting is checked. Otherwise, gains from the ticks just before effects are
    // switched on again would still appear.
    const news = this.readUpdates();
    if (!this.match.userSettings.fxLayer()) return;
    for (const { becameActive, unitId } of this.match.game.pendingUnitRenderRecords()) {
      const unit = becameActive ? this.match.game.unit(unitId) : undefined;
      // A unit that became active may have ended by now, and then gets no marker.
      if (unit?.isActive()) this.onNewUnit(unit);
    }
    // Target markers are added even in a hidden tab, but the numbers are dropped, as `news` has
    // already been read.
    if (isTabHidden()) return;
    for (const updates of news) this.showGains(updates);
  }

  private onNewUnit(unit: UnitView): void {
    const { game, transformHandler } = this.match;
    const me = game.myPlayer();
    if (!me) return;
    const isMine = unit.ownerID() === me.smallID();
    switch (unit.type()) {
      case UnitType.TransportShip:
        if (isMine) this.effects.push(new NavalTarget(transformHandler, game, unit));
        break;
      case UnitType.AtomBomb:
      case UnitType.HydrogenBomb:
        // Bombs are marked for the whole team, transport ships only for their owner.
        if (isMine || unit.owner().isOnSameTeam(me)) {
          this.effects.push(new NukeArea(transformHandler, game, unit));
        }
    }
  }

  private showGains(updates: LoggedUpdates): void {
    const { game } = this.match;
    const myID = game.myPlayer()?.id();
    for (const { player, tile, gold, troops } of updates[GameUpdateType.BonusEvent]) {
      if (player !== myID) continue;
      const { x, y } = game.cell(tile);
      // Gold goes five tiles above the place and troops three below, so that the two numbers don't
      // cover each other.
      this.showNumber(gold, { x, y: y - 5 }, 1000, 10);
      this.showNumber(troops, { x, y: y + 3 }, 1000, 10);
    }
    for (const { conquerorId, conqueredId, gold } of updates[GameUpdateType.ConquestEvent]) {
      if (conquerorId !== myID) continue;
      const place = game.player(conqueredId).nameLocation();
      if (place) this.showNumber(Number(gold), { x: place.x, y: place.y + 8 }, 2500, 0);
    }
  }

  private showNumber(amount: number, cell: MapPoint, duration: number, riseDistance: number): void {
    // The sign is written apart from the digits: -1500 is formatted as 1500 and gets "- " in
    // front. Zero shows nothing.
    if (amount === 0) return;
    const text = `${amount < 0 ? "-" : "+"} ${formatNumber(Math.abs(amount), 0)}`;
    this.effects.push(
      new FloatingText(this.match.transformHandler, middleOf(cell), text, duration, riseDistance),
    );
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const now = performance.now();
    const elapsed = now - this.lastRefresh;
    // Moves on even while effects are off. Otherwise, the first frame after the pause would age
    // the waiting effects by its whole length.
    this.lastRefresh = now;
    if (!this.match.userSettings.fxLayer()) return;
    // Runs backwards, so that removing an entry does not shift those still to be drawn. Older
    // effects are therefore painted over newer ones.
    for (let i = this.effects.length - 1; i >= 0; i--) {
      // Effects leave dash patterns, alpha and line styles behind; restoring after each one keeps
      // them out of the next.
      context.save();
      if (!this.effects[i].render(context, elapsed)) this.effects.splice(i, 1);
      context.restore();
    }
  }
}
