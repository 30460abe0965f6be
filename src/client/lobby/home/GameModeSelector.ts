/*
 * Builds the home screen's rail of cards and starts a match from the card that the player picks.
 * The first cards open single player, private lobbies and duels; after them comes one card per
 * public tier, filled from the lobby feed. The wallet, the map shapes, the rail and the feed each
 * get this element as their host, and page events refresh the wallet or restart the feed. Joining
 * a public lobby passes a chain of checks and ends in a bubbling `join-lobby` event, which this
 * element only sends.
 */
import { html, nothing } from "lit";
import { customElement, query } from "lit/decorators.js";
import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import {
  type PublicGameType,
  publicLobbyTiers,
  publicTierFee,
} from "../../../protocol/lobby/tiers";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey, TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { onDocument, onWindow } from "../../kit/pageListeners";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { joinHooks } from "../../session/joining/joinHooks";
import { ensureOnlineAfterRecovery } from "../../session/recovery/ensureOnlineAfterRecovery";
import { Backdrop } from "./Backdrop";
import { HomeElement } from "./HomeElement";
import { HomeWallet } from "./HomeWallet";
import {
  actionCardContent,
  type HomeCard,
  lobbyCardContent,
  lobbyPicture,
  placeholderContent,
} from "./homeCards";
import { LobbyFeed } from "./LobbyFeed";
import { MapShapes } from "./MapShapes";
import { hasUsableName, openDuel, openPrivateLobby, openSinglePlayer } from "./openMatchPages";
import type { PrivateLobbyChooser } from "./PrivateLobbyChooser";
import { RailScroll } from "./RailScroll";
import "./PrivateLobbyChooser";

/** A mouse that moves further than this between press and release drags the cards. In pixels. */
const maxPressPx = 10;

/** The cards of the home screen, from which players start all kinds of matches. */
@customElement("game-mode-selector")
export class GameModeSelector extends HomeElement {
  protected override readonly renderRootClass = "gms-render-root";

  /**
   * Null until the first render, which is why users of both queries check for it.
   */
  @query("#home-mode-rail-scroll") private readonly railElement!: HTMLElement | null;
  @query("private-lobby-chooser") private readonly chooser!: PrivateLobbyChooser | null;

  private readonly wallet = new HomeWallet(this);
  private readonly mapShapes = new MapShapes(this);
  private readonly rail = new RailScroll(this);
  private readonly backdrop = new Backdrop();
  /**
   * The horizontal position of the last press on the rail, against which a click is compared to
   * recognize a drag.
   */
  private pressX = 0;
  private readonly feed = new LobbyFeed(this, ({ games }) => {
    // The lobbies are grouped by tier, so they are flattened first. A lobby without a
    // configuration names no map and is skipped.
    for (const { gameConfig } of Object.values(games).flat()) {
      if (gameConfig) void this.mapShapes.load(gameConfig.gameMap);
    }
    this.rail.requestSync();
  });

  // Events of the page.

  @onDocument("userMeResponse", "wallet-refresh-requested", "wallet-loaded")
  async refreshWallet(): Promise<void> {
    await this.wallet.refresh();
  }

  /**
   * A return to the page can fire both events. The check drops the `visibilitychange` that fires
   * when the page gets hidden.
   */
  @onDocument("visibilitychange")
  @onWindow("focus")
  handleReturn(): void {
    if (document.visibilityState !== "visible") return;
    void this.wallet.refresh();
    void this.feed.catchUp();
  }

  @onDocument("network-recovered")
  handleNetwork({ detail }: DocumentEventMap["network-recovered"]): void {
    this.wallet.noteRecovery({ isFailed: false });
    // Only an explicit `restoreLobbies: false` prevents the restart; an event without a detail
    // counts as permission.
    if (detail?.restoreLobbies !== false && this.feed.isWatched) this.resyncPublicLobbies();
  }

  @onDocument("network-recovery-partial")
  handlePartialRecovery({ detail }: DocumentEventMap["network-recovery-partial"]): void {
    // A partial recovery can set the failure but not clear it. If the session had failed before,
    // it stays failed even when `sessionOk` is true, until a full or a session recovery is
    // reported.
    const isFailed = this.wallet.sessionRecoveryFailed || !detail.sessionOk;
    this.wallet.noteRecovery({ isFailed });
  }

  @onDocument("network-recovery-failed")
  handleFailedRecovery(): void {
    this.wallet.noteRecovery({ isFailed: true });
  }

  @onDocument("session-recovered", "home-multiplayer-ready")
  handleSession(): void {
    this.wallet.noteRecovery({ isFailed: false });
    // A page id that is not set yet counts as the home page, so the feed also starts early in the
    // page's life.
    if ((window.currentPageId ?? "page-play") === "page-play") this.resyncPublicLobbies();
  }

  @onDocument("public-lobby-socket-failed")
  handleFeedFailure({ detail }: DocumentEventMap["public-lobby-socket-failed"]): void {
    // Failures during a match, or after the element was removed, are ignored, since nobody sees
    // the cards then.
    if (!this.feed.isWatched) return;
    // Without a route, the player only gets a message and the feed is not restarted at once. Other
    // failures restart it, unless the socket is already connecting or open.
    if (detail?.reason === "routing_unavailable") {
      showMessage(translate("error_modal.connection_error"), "yellow", 5000);
    } else {
      this.resyncPublicLobbies();
    }
  }

  // The public lobbies.

  stop(): void {
    this.feed.stop();
  }

  resyncPublicLobbies(): void {
    this.feed.resync();
  }

  hasPublicTierLobby(tier: PublicGameType): boolean {
    return this.feed.pick(tier) !== undefined;
  }

  /** For the event board, where only matches of one tier count. */
  async joinPublicTier(tier: PublicGameType): Promise<void> {
    // The lobby is picked at the moment of the call, so this can refuse although
    // `hasPublicTierLobby` was true a moment earlier.
    const lobby = this.feed.pick(tier);
    if (lobby) await this.validateAndJoin(lobby);
    else showMessage(translate("events_board.lobby_unavailable"), "yellow", 4000);
  }

  /** Joins the lobby, or tells the player why that is not possible. The server charges the fee. */
  private async validateAndJoin(lobby: PublicLobbyInfo): Promise<void> {
    const { tutorial } = joinHooks;
    const { gameID, publicGameType } = lobby;
    // Must be asked before the next line, because finishing the tutorial may change the answer. It
    // decides below whether the lobby from the card is still usable.
    const needsTutorial = !tutorial.shouldBypassTutorialGate({ gameID, source: "public" });
    if (!(await tutorial.ensureTutorialBeforeMultiplayer({ source: "public" }))) return;
    // The lobby's match has begun during the tutorial, so newcomers need the next lobby.
    const open = needsTutorial ? await this.feed.pickAnew(publicGameType) : lobby;
    if (!open) {
      showMessage(translate("public_lobby.unavailable"), "yellow", 4000);
      return;
    }
    // The connection is checked before the name and the fee, so an offline player is stopped
    // before the wallet is asked.
    if (!(await ensureOnlineAfterRecovery()) || !hasUsableName()) return;
    const fee = publicTierFee(publicGameType);
    // A fee of 0 skips the wallet, so a player without a loaded balance can still join free
    // lobbies. For other fees, `ensure` tells the player why it refuses.
    if (fee > 0 && !(await this.wallet.ensure(fee))) return;
    const detail: JoinLobbyDetail = {
      gameID: open.gameID,
      source: "public",
      publicLobbyInfo: open,
    };
    // The detail carries `open`, not `lobby`, since the tutorial may have led to a different lobby
    // of the same tier.
    this.dispatchEvent(new CustomEvent("join-lobby", { detail, bubbles: true, composed: true }));
  }

  // The cards.

  override firstUpdated(): void {
    // The rail element exists only after the first render, so it cannot be bound earlier.
    if (this.railElement) this.rail.bind(this.railElement);
    // The cards get their positions only when the browser draws the first frame.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => this.rail.scrollTo(0, { instant: true })),
    );
  }

  private get cards(): HomeCard[] {
    // A tier without a lobby still gets a card, so the number and order of the cards stay the same
    // while lobbies come and go. The rail's active index therefore keeps pointing at the same kind
    // of card.
    return [...this.actionCards, ...publicLobbyTiers.map((tier) => this.tierCard(tier))];
  }

  private get actionCards(): HomeCard[] {
    // A given `subtitleKey` does two things: it replaces the normal subtitle with the reason for
    // the refusal, and it disables the card. The duel card, for example, is disabled exactly when
    // `duelRefusal` is set.
    const card = (
      name: TextKeyPart<"home_rail.", "_title"> & TextKeyPart<"home_rail.", "_subtitle">,
      picture: string,
      act: () => void,
      subtitleKey?: TextKey,
    ) => ({
      content: actionCardContent(
        `home_rail.${name}_title`,
        subtitleKey ?? `home_rail.${name}_subtitle`,
        picture,
      ),
      picture,
      disabled: subtitleKey !== undefined,
      act,
    });
    const openChooser = () => {
      // The name is checked before the chooser opens, so no dialog appears for a player who could
      // not go on.
      if (hasUsableName()) this.chooser?.open();
    };
    const duelRefusal = isSelfHostFeatureOff("rankedMatchmaking")
      ? "self_host_ui.ranked_unavailable"
      : undefined;
    return [
      card("practice", "/images/cards/solo.png", openSinglePlayer),
      card("private", "/images/home/private-lobby-card.svg", openChooser),
      card("duel", "/images/cards/duel.png", () => void openDuel(), duelRefusal),
    ];
  }

  private tierCard(tier: PublicGameType): HomeCard {
    const { serverTime, defaultLobbyTime } = this.feed;
    const lobby = this.feed.pick(tier);
    // A placeholder has no `act`, so the play button is disabled and a press on the card does
    // nothing, except to scroll it to the middle.
    if (!lobby) return { content: placeholderContent(tier, defaultLobbyTime), isPlaceholder: true };
    const fee = publicTierFee(tier);
    const map = lobby.gameConfig?.gameMap;
    // Until the shape of a map is known to `mapShapes`, the answer comes from what it holds so
    // far. The feed's callback starts the loading.
    const isMapElongated = map !== undefined && this.mapShapes.isElongated(map);
    return {
      content: lobbyCardContent({ tier, lobby, serverTime, defaultLobbyTime, isMapElongated }),
      picture: lobbyPicture(lobby),
      dimmed: fee > 0 && !this.wallet.canPay(fee),
      // A dimmed card keeps its action on purpose: the press leads to `ensure`, which may first
      // restore the session and load the balance, and otherwise explains the refusal. The closure
      // joins the lobby that was drawn, even if a newer one arrives before the next render.
      act: () => void this.validateAndJoin(lobby),
    };
  }

  /** A press on a card at the side only scrolls the card to the middle. */
  private handleCardClick({ detail, clientX }: MouseEvent, card: HomeCard, index: number): void {
    // A click by the keyboard has a `detail` of 0, and no press before it.
    const isDrag = detail > 0 && Math.abs(clientX - this.pressX) > maxPressPx;
    // With a press at 100, a release at 111 is a drag, while one at 110 still counts as a click.
    // Disabled cards do not even scroll to the middle.
    if (card.disabled || isDrag) return;
    if (index !== this.rail.activeIndex) this.rail.scrollTo(index);
    // The second half of a double click hits a card that still scrolls. It must not start anything.
    else if (!this.rail.isScrolling) card.act?.();
  }

  override render() {
    const { cards } = this;
    const { activeIndex } = this.rail;
    // There are always cards, because the action cards do not depend on the feed. The active index
    // must stay within the list, since `active` is used without a check.
    const active = cards[activeIndex];
    return html`
      ${this.backdrop.render(active.picture)}
        <div
          id="home-mode-rail-scroll"
          class="home-rail"
          dir="ltr"
          role="group"
          aria-label=${translate("home_rail.carousel_track_label")}
          @pointerdown=${({ clientX }: PointerEvent) => {
            this.pressX = clientX;
          }}
        >
          ${cards.map((card, index) => this.renderCard(card, index))}
        </div>
      <div class="home-controls">
        ${this.renderHomeRailDots(cards.length)}
        <button
          type="button"
          class="home-play"
          ?disabled=${active.disabled || !active.act}
          @click=${() => active.act?.()}
        >
          ${translate("main.play")}
        </button>
      </div>
      <private-lobby-chooser
        class="contents"
        .onChoose=${openPrivateLobby}
      ></private-lobby-chooser>
    `;
  }

  private renderCard(card: HomeCard, index: number) {
    // With card 1 active, card 0 has distance 1 and card 4 has distance 3, which the attribute
    // caps at 2. The styles thus need to know only three cases.
    const distance = Math.abs(index - this.rail.activeIndex);
    const isActive = distance === 0;
    return html`
      <button
        type="button"
        class="home-card ${card.isPlaceholder ? "placeholder" : ""} ${card.disabled ? "disabled" : ""} ${card.dimmed ? "dimmed" : ""}"
        data-home-rail-card
        data-rail-index=${index}
        data-distance=${Math.min(2, distance)}
        aria-current=${isActive}
        aria-disabled=${card.disabled || (card.dimmed && isActive) || nothing}
        @click=${(event: MouseEvent) => this.handleCardClick(event, card, index)}
      >
        ${card.content}
      </button>
    `;
  }

  private renderHomeRailDots(total: number) {
    // The index counts from 0, while the texts count from 1, so the first card reads as position
    // 1.
    const { activeIndex } = this.rail;
    return html`
      <div class="home-position">
        ${translate("home_rail.carousel_position", {
          current: localNumber(activeIndex + 1),
          total: localNumber(total),
        })}
      </div>
      <div
        class="home-dots"
        dir="ltr"
        role="group"
        aria-label=${translate("home_rail.carousel_track_label")}
      >
        ${Array.from({ length: total }, (_, index) => {
          const label = translate("home_rail.go_to_card", { n: localNumber(index + 1) });
          return html`
            <button
              type="button"
              class="home-dot"
              aria-label=${label}
              aria-current=${index === activeIndex}
              @click=${() => this.rail.scrollTo(index)}
            ></button>
          `;
        })}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "game-mode-selector": GameModeSelector;
  }
}
