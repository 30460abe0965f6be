import { html, nothing, type PropertyValues } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { PublicLobbiesMessage, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import {
  type PublicGameType,
  publicLobbyTiers,
  publicTierFee,
} from "../../../protocol/lobby/tiers";
import { findGuestUsernameInput, findUsernameInput } from "../../account/name/guestName";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import {
  fetchActiveDeploymentSlot,
  lastActiveDeploymentSlot,
} from "../../api/routing/deploymentSlot";
import { isInGame } from "../../foundation/page/inGame";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey, TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { onDocument, onWindow } from "../../kit/pageListeners";
import { ensureOnlineForMultiplayer } from "../../session/device/appNetworkState";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { companions } from "../../session/joining/companions";
import { ensureOnlineAfterRecovery } from "../../session/recovery/ensureOnlineAfterRecovery";
import { HomeElement } from "./HomeElement";
import { HomeWallet } from "./HomeWallet";
import {
  actionCardContent,
  getTierBranding,
  type HomeCard,
  lobbyCardContent,
  lobbyPicture,
  placeholderContent,
} from "./homeCards";
import { MapShapes } from "./MapShapes";
import type { PrivateLobbyChooser } from "./PrivateLobbyChooser";
import { PublicLobbySocket } from "./PublicLobbySocket";
import { findTierLobby } from "./publicTiers";
import { RailScroll } from "./RailScroll";
import "./PrivateLobbyChooser";

declare global {
  interface DocumentEventMap {
    "public-lobbies-update": CustomEvent<{ payload: PublicLobbiesMessage }>;
    "open-matchmaking": Event;
  }
}

const feedPatienceMs = 3000;

function reportMissingLobby(): void {
  showMessage(translate("events_board.lobby_unavailable"), "yellow", 4000);
}

/** From here a player starts every kind of match. */
@customElement("game-mode-selector")
export class GameModeSelector extends HomeElement {
  protected override readonly renderRootClass = "gms-render-root";

  @state() private lobbies?: PublicLobbiesMessage;
  @query("#home-mode-rail-scroll") private readonly railElement!: HTMLElement | null;
  @query("private-lobby-chooser") private readonly chooser!: PrivateLobbyChooser | null;

  private readonly wallet = new HomeWallet(this);
  private readonly mapShapes = new MapShapes(this);
  private readonly rail = new RailScroll(this);
  private readonly lobbySocket = new PublicLobbySocket((message) => this.handleLobbies(message));

  /** The server's clock is ahead of the local one by so many milliseconds. */
  private serverTimeOffset = 0;
  /** In seconds; 0 until the configuration is read. */
  private defaultLobbyTime = 0;
  private lobbyFeedSlot = lastActiveDeploymentSlot();
  private countdowns?: ReturnType<typeof setInterval>;

  override connectedCallback(): void {
    super.connectedCallback();
    void this.lobbySocket.start();
    void this.loadLobbyTime();
    this.countdowns = setInterval(() => {
      if (this.lobbies && this.isHomeLobbyUiActive()) this.requestUpdate();
    }, 1000);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    clearInterval(this.countdowns);
    this.lobbySocket.stop();
  }

  private async loadLobbyTime(): Promise<void> {
    try {
      this.defaultLobbyTime = (await loadServerConfig()).gameCreationRate() / 1000;
      this.requestUpdate();
    } catch (error) {
      console.warn("How long lobbies stay open is not known", error);
    }
  }

  // What the page tells.

  @onDocument("userMeResponse", "wallet-refresh-requested")
  async refreshWallet(): Promise<void> {
    await this.wallet.refresh();
  }

  @onDocument("visibilitychange")
  @onWindow("focus")
  handleReturn(): void {
    if (document.visibilityState !== "visible") return;
    void this.wallet.refresh();
    if (!this.isHomeLobbyUiActive()) return;
    void this.followActiveLobbySlot();
    if (!this.lobbySocket.isOpen()) this.resyncPublicLobbies();
  }

  @onDocument("network-recovered")
  handleNetwork({ detail }: DocumentEventMap["network-recovered"]): void {
    this.wallet.noteRecovery({ isFailed: false });
    if (detail?.restoreLobbies !== false && this.isHomeLobbyUiActive()) this.resyncPublicLobbies();
  }

  @onDocument("network-recovery-partial")
  handlePartialRecovery({ detail }: DocumentEventMap["network-recovery-partial"]): void {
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
    if ((window.currentPageId ?? "page-play") === "page-play") this.resyncPublicLobbies();
  }

  @onDocument("public-lobby-socket-failed")
  handleFeedFailure({ detail }: DocumentEventMap["public-lobby-socket-failed"]): void {
    if (!this.isHomeLobbyUiActive()) return;
    if (detail?.reason === "routing_unavailable") {
      showMessage(translate("error_modal.connection_error"), "yellow", 5000);
    } else {
      this.resyncPublicLobbies();
    }
  }

  // The lobbies.

  private handleLobbies(message: PublicLobbiesMessage): void {
    dispatchDocumentEvent("public-lobbies-update", { payload: message });
    if (!this.isHomeLobbyUiActive()) return;
    this.lobbies = message;
    this.serverTimeOffset = message.serverTime - Date.now();
    this.lobbyFeedSlot = lastActiveDeploymentSlot();
    for (const { gameConfig } of Object.values(message.games).flat()) {
      if (gameConfig) void this.mapShapes.load(gameConfig.gameMap);
    }
  }

  /** New lobbies are opened on the active slot only. */
  private async followActiveLobbySlot(): Promise<void> {
    const slot = await fetchActiveDeploymentSlot(undefined, { bypassCache: true });
    if (!slot || slot === this.lobbyFeedSlot) return;
    this.lobbyFeedSlot = slot;
    this.resyncPublicLobbies(true);
  }

  isHomeLobbyUiActive(): boolean {
    return this.isConnected && !isInGame();
  }

  start(): void {
    this.resyncPublicLobbies();
  }

  stop(): void {
    this.lobbySocket.stop();
  }

  /** Sees to it that the feed runs, except during a match. */
  resyncPublicLobbies(force = false): void {
    if (isInGame()) this.lobbySocket.stop();
    else if (force || !this.lobbySocket.isConnectingOrOpen()) void this.lobbySocket.start();
  }

  private get serverTime(): number {
    return Date.now() + this.serverTimeOffset;
  }

  /** The lobby that a tier's card shows and joins. */
  pickLobbyForTier(tier: PublicGameType): PublicLobbyInfo | undefined {
    return findTierLobby(this.lobbies?.games[tier] ?? [], this.serverTime);
  }

  hasPublicTierLobby(tier: PublicGameType): boolean {
    return this.pickLobbyForTier(tier) !== undefined;
  }

  getTierBranding(tier: PublicGameType): { name: string; subtitle: string } {
    return getTierBranding(tier);
  }

  async joinPublicTier(tier: PublicGameType): Promise<void> {
    const lobby = this.pickLobbyForTier(tier);
    if (lobby) await this.validateAndJoin(lobby, publicTierFee(tier));
    else reportMissingLobby();
  }

  /** Tells the player the first thing that keeps them out. The server takes the fee. */
  async validateAndJoin(lobby: PublicLobbyInfo, fee: number): Promise<void> {
    const { tutorial } = companions;
    const { gameID, publicGameType } = lobby;
    const isNewcomer = !tutorial.shouldBypassTutorialGate({ gameID, source: "public" });
    if (!(await tutorial.ensureTutorialBeforeMultiplayer({ source: "public" }))) return;
    // Whoever has learned the game first finds that the lobby has begun its match meanwhile.
    const open = isNewcomer ? await this.pickLobbyAnew(publicGameType) : lobby;
    if (!open) {
      reportMissingLobby();
      return;
    }
    if (!(await ensureOnlineAfterRecovery()) || !this.validateUsername()) return;
    if (fee > 0 && !(await this.wallet.ensure(fee))) return;
    const detail: JoinLobbyDetail = {
      gameID: open.gameID,
      source: "public",
      publicLobbyInfo: open,
    };
    this.dispatchEvent(new CustomEvent("join-lobby", { detail, bubbles: true, composed: true }));
  }

  /** The feed was off during a match, and starts again after it. */
  private async pickLobbyAnew(tier: PublicGameType): Promise<PublicLobbyInfo | undefined> {
    if (!this.lobbySocket.isOpen()) {
      const news = new Promise((resolve) =>
        document.addEventListener("public-lobbies-update", resolve, { once: true }),
      );
      await Promise.race([news, new Promise((resolve) => setTimeout(resolve, feedPatienceMs))]);
    }
    return this.pickLobbyForTier(tier);
  }

  validateUsername(): boolean {
    const input = findGuestUsernameInput() ?? findUsernameInput();
    if (!input || input.isValid()) return true;
    showMessage(input.validationError, "red", 3000);
    return false;
  }

  private openSinglePlayerModal(): void {
    if (this.validateUsername()) showPage("page-single-player");
  }

  private async openPrivateLobby(pageId: string): Promise<void> {
    if (!ensureOnlineForMultiplayer() || !this.validateUsername()) return;
    if (await companions.tutorial.ensureTutorialBeforeMultiplayer({})) showPage(pageId);
  }

  private async handleDuelFromHome(): Promise<void> {
    if (!(await companions.tutorial.ensureTutorialBeforeMultiplayer({}))) return;
    const check = await companions.ranked.rankedMatchmakingPrecheck(() => this.validateUsername());
    if (check.ok) dispatchDocumentEvent("open-matchmaking");
  }

  override firstUpdated(): void {
    if (this.railElement) this.rail.bind(this.railElement);
    // The cards have their places only after the first picture.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => this.rail.scrollTo(0, { instant: true })),
    );
  }

  override updated(changed: PropertyValues): void {
    if (changed.has("lobbies")) this.rail.requestSync();
  }

  private get cards(): HomeCard[] {
    return [...this.actionCards, ...publicLobbyTiers.map((tier) => this.tierCard(tier))];
  }

  private get actionCards(): HomeCard[] {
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
      if (this.validateUsername()) this.chooser?.open();
    };
    const duelRefusal = isSelfHostFeatureOff("rankedMatchmaking")
      ? "self_host_ui.ranked_unavailable"
      : undefined;
    return [
      card("practice", "/images/cards/solo.png", () => this.openSinglePlayerModal()),
      card("private", "/images/home/private-lobby-card.svg", openChooser),
      card("duel", "/images/cards/duel.png", () => void this.handleDuelFromHome(), duelRefusal),
    ];
  }

  private tierCard(tier: PublicGameType): HomeCard {
    const { serverTime, defaultLobbyTime } = this;
    const lobby = this.pickLobbyForTier(tier);
    if (!lobby) return { content: placeholderContent(tier, defaultLobbyTime), isPlaceholder: true };
    const fee = publicTierFee(tier);
    const map = lobby.gameConfig?.gameMap;
    const isMapElongated = map !== undefined && this.mapShapes.isElongated(map);
    return {
      content: lobbyCardContent({ tier, lobby, serverTime, defaultLobbyTime, isMapElongated }),
      picture: lobbyPicture(lobby),
      dimmed: fee > 0 && !this.wallet.canPay(fee),
      act: () => void this.validateAndJoin(lobby, fee),
    };
  }

  /** A card at the side comes to the middle first, where the player can read it. */
  private tapCard(card: HomeCard, index: number): void {
    if (card.disabled) return;
    if (index !== this.rail.activeIndex) this.rail.scrollTo(index);
    // The second half of a double click meets a card that is still on its way.
    else if (!this.rail.isTravelling) card.act?.();
  }

  override render() {
    const { cards } = this;
    const { activeIndex } = this.rail;
    const active = cards[activeIndex];
    return html`
      ${this.renderBackdrop(active.picture)}
        <div
          id="home-mode-rail-scroll"
          class="home-rail"
          dir="ltr"
          role="group"
          aria-label=${translate("home_rail.carousel_track_label")}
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
        .onChoose=${(pageId: string) => this.openPrivateLobby(pageId)}
      ></private-lobby-chooser>
    `;
  }

  private renderCard(card: HomeCard, index: number) {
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
        @click=${() => this.tapCard(card, index)}
      >
        ${card.content}
      </button>
    `;
  }

  private renderHomeRailDots(total: number) {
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

  private shownPictures: string[] = [];

  /** The last picture stays below the next one until that has come up. */
  private renderBackdrop(picture?: string) {
    if (picture && picture !== this.shownPictures.at(-1)) {
      this.shownPictures = [
        ...this.shownPictures.filter((shown) => shown !== picture),
        picture,
      ].slice(-2);
    }
    return html`
      <div class="home-backdrop ${picture ? "" : "bare"}" aria-hidden="true">
        ${repeat(
          this.shownPictures,
          (shown) => shown,
          (shown) => html`<img src=${shown} alt="" />`,
        )}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "game-mode-selector": GameModeSelector;
  }
}
