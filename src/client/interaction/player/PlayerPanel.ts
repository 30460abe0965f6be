/*
 * Shows a card for the owner of one tile and hosts the dialogs for gifts and moderation. `show`
 * stores the tile and draws with the actions it was given, then `refresh` fetches newer ones, and
 * `tick` repeats that while the card is visible. The owner is looked up from the tile each time,
 * whereas the dialogs hold on to their own player. Mouse events from the map close the card unless
 * a click has just opened a dialog.
 */
import { html, nothing, type PropertyValues, type TemplateResult } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import type { TileRef } from "../../../protocol/match/terrain";
import type { PlayerActions } from "../../../protocol/match/workerMessages";
import type { EventBus } from "../../foundation/EventBus";
import { MatchElement } from "../../hud/panel/MatchElement";
import { closeOnBack } from "../../kit/modal/closeOnBack";
import {
  CloseMenusEvent,
  MouseDownEvent,
  MouseUpEvent,
  SwapRocketDirectionEvent,
} from "../../session/events/inputEvents";
import type { PlayerView } from "../../session/view/PlayerView";
import { renderCloseButton } from "./CardDialog";
import type { Resource } from "./donation";
import { PlayerRelations } from "./PlayerRelations";
import { type CardContext, renderPlayerActions } from "./playerActions";
import { renderFacts, renderIdentity } from "./playerFacts";
import "./PlayerModerationModal";
import "./SendResourceModal";

/** The card of the player who owns a tile, with buttons for trade, gifts, alliances and more. */
@customElement("player-panel")
export class PlayerPanel extends MatchElement {
  @state() isVisible = false;
  /** If another player conquers the tile, the card shows that player. */
  private tile: TileRef | null = null;
  /**
   * The latest known answer for `tile`. It stays in use until a newer one arrives.
   */
  private actions: PlayerActions | null = null;
  private readonly relations = new PlayerRelations(() => this.requestUpdate());

  // The open dialogs. Each keeps its player, even if the tile gets another owner.
  @state() private sendTarget: PlayerView | null = null;
  @state() private sendMode: Resource = "troops";
  @state() private moderationTarget: PlayerView | null = null;
  /**
   * Set when a click opens a dialog, because the map may receive the same click, which would close
   * the card. The next mouse press resets it.
   */
  private suppressNextHide = false;
  /**
   * Outlives the dialogs, which are created anew, and lasts until the next match. It makes a
   * reopened dialog show the player as already kicked.
   */
  private readonly kickedPlayerIDs = new Set<string>();
  @query(".player-card") private readonly card!: HTMLElement | null;

  constructor() {
    super();
    // `hide` can be passed here because field initializers run right after `super()`, before the
    // rest of the constructor.
    closeOnBack(this, () => this.isVisible, this.hide);
  }

  protected override resetForMatch(): void {
    this.hide();
    this.tile = null;
    this.actions = null;
    this.relations.forget();
    this.suppressNextHide = false;
    this.kickedPlayerIDs.clear();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(CloseMenusEvent, this.hide, signal);
    eventBus.on(MouseDownEvent, this.onMouseDown, signal);
    eventBus.on(MouseUpEvent, this.onMouseUp, signal);
    eventBus.on(SwapRocketDirectionEvent, () => this.requestUpdate(), signal);
  }

  private readonly onMouseDown = (): void => {
    this.suppressNextHide = false;
  };

  private readonly onMouseUp = (): void => {
    // A release after opening a dialog uses up the flag and leaves the card open. The next one
    // finds it false and closes the card.
    if (this.suppressNextHide) this.suppressNextHide = false;
    else this.hide();
  };

  destroy(): void {
    this.hide();
  }

  getTickIntervalMs(): number {
    // Four refreshes a second, each of which can send a query for the actions.
    return 250;
  }

  tick(): void {
    if (this.isVisible) void this.refresh();
  }

  /**
   * Redraws at once with what is known, and a second time when the actions arrive.
   */
  private async refresh(): Promise<void> {
    const { match, tile, owner } = this;
    if (owner) void this.relations.load(owner);
    // Player views change in place, so Lit needs to be told, even if no query follows.
    this.requestUpdate();
    const me = match?.game.myPlayer();
    // A dead or missing own player has no actions to ask for. The card keeps the ones it has.
    if (!me?.isAlive() || tile === null) return;
    const actions = await me.actions(tile, null);
    // During the wait the card may have moved to another tile or match. The answer would then
    // enable buttons for the wrong player.
    if (this.match !== match || this.tile !== tile) return;
    this.actions = actions;
    this.requestUpdate();
  }

  /**
   * Never cached, so a conquest shows at the next redraw. Null for a tile without an owner, which
   * makes `willUpdate` close the card.
   */
  private get owner(): PlayerView | null {
    if (!this.match || this.tile === null) return null;
    const { game } = this.match;
    return game.playerOrNull(game.ownerID(this.tile));
  }

  /**
   * The given actions let the buttons appear without waiting for the query. A moderation dialog
   * from an earlier card is dropped.
   */
  show(actions: PlayerActions, tile: TileRef): void {
    this.actions = actions;
    this.tile = tile;
    this.moderationTarget = null;
    this.isVisible = true;
    void this.refresh();
  }

  openSendGoldModal(actions: PlayerActions, tile: TileRef, target: PlayerView): void {
    this.show(actions, tile);
    // Also sets the flag that keeps the release of the same click from closing the new card.
    this.startDonation(target, "gold");
  }

  /**
   * Keeps the tile and the actions, which do no harm while `isVisible` is false: nothing is
   * rendered, and `tick` skips the refresh.
   */
  readonly hide = (): void => {
    this.isVisible = false;
    this.sendTarget = null;
    this.moderationTarget = null;
  };

  private startDonation(target: PlayerView, mode: Resource): void {
    this.suppressNextHide = true;
    this.sendTarget = target;
    this.sendMode = mode;
  }

  private startModeration(target: PlayerView): void {
    this.suppressNextHide = true;
    this.moderationTarget = target;
  }

  private readonly handleKicked = ({ detail }: CustomEvent<{ playerId: string }>): void => {
    this.kickedPlayerIDs.add(detail.playerId);
    // Closes the whole card, not just the dialog.
    this.hide();
  };

  protected override willUpdate(changed: PropertyValues<this>): void {
    super.willUpdate(changed);
    // Runs before `render`, so a card without an owner is never drawn. State changed here is part
    // of the same update and causes no further one.
    if (!this.isVisible || this.owner) return;
    console.warn("Tile is not owned by a player");
    this.hide();
  }

  /**
   * Focuses the card, so that Tab doesn't lead to elements behind it. Focuses none of its buttons,
   * because the next key could press it.
   */
  protected override updated(): void {
    // The body is active when nothing else has the focus, for instance after a focused dialog was
    // removed. An open dialog or a button in use keeps its focus.
    if (document.activeElement === document.body) this.card?.focus({ preventScroll: true });
  }

  override render(): TemplateResult | typeof nothing {
    const { match, owner: target } = this;
    const me = match?.game.myPlayer();
    if (!this.isVisible || !match || !me || !target) return nothing;
    // Built anew for each render. The callbacks hold the target that was drawn, so a click
    // concerns the player on the screen even if the tile has just changed hands.
    const card: CardContext = {
      match,
      me,
      target,
      actions: this.actions,
      relation: this.relations.towards(me, target),
      close: this.hide,
      donate: (mode) => this.startDonation(target, mode),
      moderate: () => this.startModeration(target),
    };
    // A click beside the card hides it. The inner section stops its own clicks, including those in
    // the dialogs, from reaching that handler.
    return html`
      <div
        dir="ltr"
        class="player-card-overlay"
        @click=${this.hide}
        @wheel=${stop}
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        <section
          class="hud-panel player-card ${target.isTraitor() ? "traitor" : ""}"
          style="--land: ${target.territoryColor().toRgbString()}"
          aria-label=${target.displayName()}
          tabindex="-1"
          @click=${stop}
        >
          <header>${renderIdentity(card)} ${renderCloseButton(this.hide)}</header>
          <div class="facts">${renderFacts(card)}</div>
          <footer>${renderPlayerActions(card)}</footer>
          ${this.renderDialogs(card)}
        </section>
      </div>
    `;
  }

  /**
   * The dialogs are children of the card's section, so hiding the card removes them, too. Each
   * exists only while its target is set, and Lit draws nothing for a null target.
   */
  private renderDialogs({ match, me }: CardContext) {
    const { sendTarget, sendMode, moderationTarget } = this;
    // A confirmed gift closes the whole card, while "close" removes just the dialog and returns to
    // the card. The total is read at each render, so it follows the player's current troops or
    // gold.
    return html`
      ${
        sendTarget &&
        html`<send-resource-modal
          .match=${match}
          .target=${sendTarget}
          .mode=${sendMode}
          .total=${sendMode === "troops" ? me.troops() : me.gold()}
          @confirm=${this.hide}
          @close=${() => {
            this.sendTarget = null;
          }}
        ></send-resource-modal>`
      }
      ${
        moderationTarget &&
        html`<player-moderation-modal
          .match=${match}
          .target=${moderationTarget}
          .alreadyKicked=${this.kickedPlayerIDs.has(moderationTarget.id())}
          @kicked=${this.handleKicked}
          @close=${() => {
            this.moderationTarget = null;
          }}
        ></player-moderation-modal>`
      }
    `;
  }
}

function stop(event: Event): void {
  event.stopPropagation();
}

declare global {
  interface HTMLElementTagNameMap {
    "player-panel": PlayerPanel;
  }
}
