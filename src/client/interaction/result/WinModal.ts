/*
 * Opens a window when the player dies or the match ends, and offers a rematch, the results, skins
 * or a nation to take over. `tick` drives it: a death screen closes by itself once the player is
 * alive again, and gives way to the final result. Both kinds of message go through `announce`,
 * after which `Verification` and `Rematch` change the window through their callbacks.
 * `resetForMatch` creates these two helpers for each match, and `hide` undoes whatever belongs to
 * one showing, including a request for a rematch.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import type { GameRecord } from "../../../protocol/match/gameRecordSchema";
import { GameUpdateType, type WinUpdate } from "../../../protocol/match/gameUpdates";
import { GameType, RankedType } from "../../../protocol/vocabulary";
import { unpinAllGameSessions, unpinGameSession } from "../../api/routing/gameSessionPins";
import { TUTORIAL_VIDEO_EMBED_URL } from "../../foundation/outsideHosts";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { getGamesPlayed } from "../../foundation/settings/gamesPlayed";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { wait } from "../../foundation/wait";
import { MatchElement } from "../../hud/panel/MatchElement";
import { removeMapNameLayers } from "../../render/names/nameRoot";
import { CenterCameraEvent, CloseMenusEvent } from "../../session/events/inputEvents";
import { SendAssumeNationEvent } from "../../session/events/intentEvents";
import { showGameStartingModal } from "../../session/joining/gameStartingModal";
import { leaveLobby } from "../../session/joining/leaveLobby";
import { isTutorialMode } from "../../session/match/tutorialMode";
import type { GameView } from "../../session/view/GameView";
import type { News } from "../../session/view/RecordLog";
import { type Mood, renderConfetti, renderEmblem } from "./emblem";
import { type ListedOffer, nationOffers, updateOffers } from "./nationTakeover";
import { renderNationOffers, renderRematchButton } from "./nextSteps";
import { openResults, recordOfResults } from "./openResults";
import { outcomeOf } from "./outcome";
import { expectPrize } from "./prizes";
import { type DuelLaunch, Rematch } from "./Rematch";
import { chooseSkins, type OfferedSkin, type PurchasePattern, renderSkinOffer } from "./skinOffer";
import { Verification } from "./Verification";

/** The buttons appear late: the player may still click on the map, and hit one by mistake. */
const buttonDelayMs = 3000;
/**
 * After this time without an outcome, the player may ask for a nation again.
 */
const takeoverTimeoutMs = 8000;
/**
 * The longest time that leaving the page waits for the withdrawal of a rematch.
 */
const maxExitDelayMs = 1500;
/** A player who has lost and has played fewer matches sees a lesson, not an offer of skins. */
const minGamesForOffers = 3;

/** Shows how the match ended for the player, and offers what to do next. */
@customElement("win-modal")
export class WinModal extends MatchElement {
  /** Null on a page without a store, which offers no skins. */
  static purchasePattern: PurchasePattern | null = null;

  @state() private isVisible = false;
  @state() private showButtons = false;
  @state() private compactLandscape = false;
  /** Whether the player or the player's team has won. */
  @state() private isWin = false;
  /**
   * Not reactive, like `announcement`: `announce` sets both and sees to the redraw.
   */
  private isDeathScreen = false;
  /** The results of a multiplayer match that has a winner. */
  private results: GameRecord | null = null;
  private announcement = "";
  @state() private patternContent: readonly OfferedSkin[] = [];
  @state() private nationsOnOffer: readonly ListedOffer[] = [];
  /** The nation that the player has asked to take over. Null if there is no open request. */
  @state() private reincarnationBusyNationId: string | null = null;

  private readNews: (() => News) | null = null;
  private verification: Verification | null = null;
  private rematch: Rematch | null = null;
  /**
   * Allows one message per death. Being alive again resets it, so a later death is announced too.
   */
  private hasShownDeathModal = false;
  /** The number of the latest request for skins. Answers to earlier requests are ignored. */
  private lastSkinRequest = 0;
  /**
   * Undefined only while the window is hidden. It keeps its value after the timer has fired, which
   * tells `show` that the buttons have already had their delay.
   */
  private buttonTimer: ReturnType<typeof setTimeout> | undefined;
  private reincarnationBusyTimeoutId: ReturnType<typeof setTimeout> | undefined;
  private listeners = new AbortController();

  override connectedCallback(): void {
    super.connectedCallback();
    // An aborted controller can't be used again, so each connection to the page needs a new one.
    this.listeners = new AbortController();
    const { signal } = this.listeners;
    const options = { signal };
    const handleAck = ({ detail }: CustomEvent<ServerWinnerAckMessage>) =>
      this.verification?.acknowledge(detail);
    const handleRematch = ({ detail }: CustomEvent<{ status?: unknown }>) =>
      this.rematch?.receiveOpponentStatus(detail.status);
    const handleLaunch = ({ detail }: CustomEvent<DuelLaunch>) =>
      this.rematch?.receiveLaunch(detail);
    const handleFailure = () => this.rematch?.giveUp();
    addEventListener("match-winner-ack", handleAck, options);
    addEventListener("nation-takeover-refused", () => this.clearTakeover(), options);
    document.addEventListener("duel-rematch-status", handleRematch, options);
    document.addEventListener("duel-challenge-launch", handleLaunch, options);
    document.addEventListener("duel-join-timeout", handleFailure, options);
    document.addEventListener("duel-join-aborted", handleFailure, options);

    const layout = matchMedia(
      "(max-width: 1024px) and (max-height: 520px) and (orientation: landscape)",
    );
    const followLayout = () => {
      this.compactLandscape = layout.matches;
    };
    layout.addEventListener("change", followLayout, options);
    // The listener hears only later changes, so the present layout has to be read once here.
    followLayout();
  }

  /**
   * A single abort removes the listeners added in `connectedCallback`. The poll timer isn't among
   * them and has to be stopped separately.
   */
  override disconnectedCallback(): void {
    this.listeners.abort();
    this.verification?.stop();
    this.hide();
    super.disconnectedCallback();
  }

  protected override resetForMatch(): void {
    // Has to run while `rematch` still belongs to the old match, so that the request withdrawn is
    // the old one. Likewise, the old verification is stopped before it is replaced, or it would go
    // on polling.
    this.hide();
    this.verification?.stop();
    this.hasShownDeathModal = false;
    this.results = null;
    if (!this.match) return;
    const { game } = this.match;
    const update = () => this.requestUpdate();
    this.readNews = game.records.createReader();
    // Passes a function instead of a value, because whether the player has spawned and won is only
    // known when the result arrives.
    this.verification = new Verification(game.gameID(), () => this.lacksPaidSpawn(), update);
    this.rematch = new Rematch(game.gameID(), update, this.enterRematchStartingTransition);
  }

  /** Cancels a request for a rematch, unless the rematch is about to start. */
  destroy(): void {
    this.hide({ preserveRematchState: this.rematch?.state === "starting" });
  }

  private get isRankedGame(): boolean {
    return this.match?.game.config().gameConfig().rankedType === RankedType.OneVOne;
  }

  /**
   * Without an entry fee or without a player of one's own this is false: the comparison with
   * `false` excludes an unknown answer.
   */
  private lacksPaidSpawn(): boolean {
    const game = this.match?.game;
    const hasPaid = (game?.config().gameConfig().entryFee ?? 0) > 0;
    return hasPaid && !this.isWin && game?.myPlayer()?.hasSpawned() === false;
  }

  // Events of the match.

  tick(): void {
    if (!this.match || isTutorialMode()) return;
    const { game, eventBus } = this.match;
    const me = game.myPlayer();
    // A player who reads the final result needs no message about a defeat.
    const showsResult = this.isVisible && !this.isDeathScreen;
    // The player can come back to life, for instance by taking over a nation. A death screen is
    // then out of date, while a final result stays open.
    if (me?.isAlive()) {
      if (this.isVisible && this.isDeathScreen) {
        this.hide();
        eventBus.emit(new CenterCameraEvent());
      }
      this.hasShownDeathModal = false;
      // A living player needs no nation, so an open request counts as settled.
      this.clearTakeover();
    } else if (
      !this.hasShownDeathModal &&
      !showsResult &&
      me?.hasSpawned() &&
      !game.inSpawnPhase()
    ) {
      // Set before the window opens, so that a player who closes it isn't shown it again at the
      // next tick.
      this.hasShownDeathModal = true;
      this.announce(translate("win_modal.died"), { isDeath: true });
    }
    // Comes after the check for a death: if the player dies in the tick that ends the match, the
    // result replaces the death screen.
    for (const { updates } of this.readNews?.().ticks ?? []) {
      for (const win of updates[GameUpdateType.Win]) this.handleWin(win);
    }
    // Checked last, because a win in this tick has turned the death screen into a result, which
    // offers no nations.
    if (this.isVisible && this.isDeathScreen) this.updateNationsOnOffer(game);
  }

  /** The map decides which nations the player can take over. */
  private updateNationsOnOffer(game: GameView): void {
    // Has to be read before the update, since only the change from some offers to none moves the
    // buttons.
    const hadOffers = this.nationsOnOffer.length > 0;
    this.nationsOnOffer = updateOffers(this.nationsOnOffer, nationOffers(game));
    // The buttons below the list have moved up, to where the player may be about to press a price.
    if (hadOffers && this.nationsOnOffer.length === 0) this.delayButtons();
  }

  private handleWin(win: WinUpdate): void {
    if (!this.match) return;
    const { game, eventBus } = this.match;
    const outcome = outcomeOf(win, game);
    if (!outcome) return;
    const { winner, title, isWin, report } = outcome;
    eventBus.emit(report);
    // From now on, the page's URL leads to the replay.
    if (winner !== "nation") history.replaceState(null, "", `${location.pathname}?replay`);
    if (isWin) void crazyGames.happytime();
    // No server checks a single-player match, which runs on this device only.
    const isRemote = game.config().gameConfig().gameType !== GameType.Singleplayer;
    if (isRemote) {
      // Stays null after a single-player match, which therefore gets no button for the results.
      this.results = recordOfResults(win, game);
      if (isWin) expectPrize(game.gameID());
    }
    // Has to come before `start`: `announce` sets the verification to "idle", which would wipe out
    // the "pending" that `start` sets. The title thus changes from the announcement to "verifying"
    // before anything is drawn.
    this.announce(title, { isWin });
    if (isWin && winner === "player" && isRemote) this.verification?.start();
  }

  private announce(title: string, { isWin = false, isDeath = false }): void {
    this.announcement = title;
    this.isWin = isWin;
    this.isDeathScreen = isDeath;
    // The callback of `clearStatus` also requests an update. Without it, a defeat after a death
    // screen might not be redrawn, because no reactive field needs to change.
    this.verification?.clearStatus();
    this.show();
  }

  show(): void {
    // The rematch is about to start, so the result of the old match no longer matters.
    if (!this.match || this.rematch?.state === "starting") return;
    void crazyGames.gameplayStop();
    // Open menus would cover this window and receive the first click.
    this.match.eventBus.emit(new CloseMenusEvent());
    // Applies to ranked matches, and already on a death screen. Other matches stay pinned until
    // the player leaves through `_handleExit`.
    if (this.isRankedGame) unpinGameSession(this.match.game.gameID());
    this.isVisible = true;
    // If the window is already open, as when a result replaces a death screen, buttons that have
    // appeared stay usable.
    if (this.buttonTimer === undefined) this.delayButtons();
    void this.loadPatternContent();
  }

  /**
   * Hides the buttons and starts the full delay again, even if an earlier delay is still running.
   */
  private delayButtons(): void {
    this.showButtons = false;
    clearTimeout(this.buttonTimer);
    this.buttonTimer = setTimeout(() => {
      this.showButtons = true;
    }, buttonDelayMs);
  }

  /** Also cancels a request for a rematch, unless `preserveRematchState` is true. */
  readonly hide = ({ preserveRematchState = false } = {}): void => {
    this.isVisible = false;
    this.showButtons = false;
    clearTimeout(this.buttonTimer);
    this.buttonTimer = undefined;
    // Makes an answer that is still on its way outdated, so it can't fill the hidden window with
    // skins.
    this.lastSkinRequest++;
    this.patternContent = [];
    this.nationsOnOffer = [];
    // Not awaited: `withdraw` resets the state at once, and only the answer of the service comes
    // later. `_handleExit` is the place that waits.
    if (!preserveRematchState) void this.rematch?.withdraw();
    this.clearTakeover();
  };

  /**
   * Every `show` starts a new request, so two can overlap. If the first one answers after the
   * second, its number is no longer the latest and its skins are dropped.
   */
  private async loadPatternContent(): Promise<void> {
    if (!WinModal.purchasePattern) return;
    const skinRequest = ++this.lastSkinRequest;
    const skins = await chooseSkins();
    if (skinRequest === this.lastSkinRequest) this.patternContent = skins;
  }

  // What the player can do next.

  private readonly _handleExit = async (): Promise<void> => {
    // Taken before `hide`, which withdraws too but drops the promise. This first call already sets
    // the state to "idle", so the second one sends no further cancellation.
    const withdrawal = this.rematch?.withdraw();
    this.hide();
    unpinAllGameSessions();
    leaveLobby();
    // Leaving the page cancels its open requests, so this waits for the withdrawal.
    await Promise.race([withdrawal, wait(maxExitDelayMs)]);
    // Replaces the history entry, so the browser's back button doesn't return to the match.
    location.replace("/");
  };

  /** `render` hides this window only until the rematch starts or fails. */
  private readonly enterRematchStartingTransition = (): void => {
    removeMapNameLayers();
    showGameStartingModal();
    this.requestUpdate();
  };

  /**
   * Allows one request at a time. It ends when the server refuses, the player is alive, the window
   * is hidden or 8 seconds have passed.
   */
  private readonly _assumeNation = (nationId: string): void => {
    if (this.reincarnationBusyNationId !== null) return;
    this.reincarnationBusyNationId = nationId;
    this.reincarnationBusyTimeoutId = setTimeout(() => this.clearTakeover(), takeoverTimeoutMs);
    this.match?.eventBus.emit(new SendAssumeNationEvent(nationId));
  };

  private clearTakeover(): void {
    // Otherwise the timer of a settled request could later end a newer one too early.
    clearTimeout(this.reincarnationBusyTimeoutId);
    this.reincarnationBusyNationId = null;
  }

  // Rendering.

  private get _title(): string {
    // The state of the verification takes precedence over the announcement, which returns as soon
    // as that state is "idle".
    switch (this.verification?.status) {
      case "pending":
        return translate("win_modal.verifying");
      case "refunded_void":
        return translate("win_modal.refunded_void");
      case "spawn_refunded":
        return translate("win_modal.spawn_refunded");
      case "verified":
        // After a defeat, a verified result keeps the announcement, which tells who has won.
        return this.isWin ? translate("win_modal.you_won") : this.announcement;
      default:
        return this.announcement;
    }
  }

  private get mood(): Mood {
    if (!this.isWin) return this.isDeathScreen ? "died" : "lost";
    const status = this.verification?.status;
    // A win under verification, or one that was refunded, is "open". Confetti therefore waits for
    // "verified", except where the status stays "idle", as after a team's win.
    return status === "idle" || status === "verified" ? "won" : "open";
  }

  override render(): TemplateResult | typeof nothing {
    // While a rematch is starting, `isVisible` stays true, so the window returns by itself if
    // `giveUp` resets the state.
    if (!this.isVisible || !this.match || this.rematch?.state === "starting") return nothing;
    const { _title: title, mood, announcement } = this;
    const me = this.match.game.myPlayer();
    // The player's own color for the confetti, or white for someone without a player in the match.
    const land = me?.territoryColor().toRgbString() ?? "white";
    // The direction of the language, because `dir="auto"` fails if a title begins with a player's
    // name.
    const direction = /^(ar|fa|he)$/.test(currentLanguage()) ? "rtl" : "ltr";
    return html`
      <div class="result ${mood} ${this.compactLandscape ? "win-modal-compact" : ""}">
        ${mood === "won" ? renderConfetti([land, "var(--color-gold)", "white"]) : nothing}
        <section class="hud-panel" role="dialog" aria-labelledby="win-modal-title">
          <header class="rtl-lang" role="status">
            ${renderEmblem(mood)}
            <h2 id="win-modal-title" dir=${direction}>${title}</h2>
            ${title !== announcement && !this.isWin ? html`<p dir=${direction}>${announcement}</p>` : nothing}
          </header>
          <!-- Inert at first: a click meant for the map must not spend coins. -->
          <div class="win-modal-content rtl-lang" ?inert=${!this.showButtons}>
            ${this.renderContent()}
          </div>
          <footer class="win-modal-rail rtl-lang ${this.showButtons ? "" : "invisible opacity-0"}">
            <button type="button" class="result-button main" @click=${this._handleExit}>
              ${translate("win_modal.exit")}
            </button>
            ${this.renderRematch()} ${this.renderResultsButton()}
            <button type="button" class="result-button" @click=${() => this.hide()}>
              ${translate(me?.isAlive() ? "win_modal.keep" : "win_modal.spectate")}
            </button>
          </footer>
        </section>
      </div>
    `;
  }

  private renderContent(): unknown {
    // The difference between `null` and `nothing` matters here: `null` from `renderLesson` lets
    // the skins take its place, while `nothing` leaves the place empty.
    return [this.renderTakeover(), this.renderLesson() ?? this.renderOffer()];
  }

  /** Offers nations only until the match has a winner. */
  private renderTakeover(): unknown {
    if (!this.isDeathScreen) return nothing;
    return renderNationOffers(
      this.nationsOnOffer,
      this.reincarnationBusyNationId,
      this._assumeNation,
    );
  }

  private renderLesson(): TemplateResult | typeof nothing | null {
    // With 3 as the limit, a loser with 2 matches gets the lesson and one with 3 gets the skins. A
    // winner gets the skins in either case.
    if (this.isWin || getGamesPlayed() >= minGamesForOffers) return null;
    // A new player without a video to watch sees no skins either.
    if (!TUTORIAL_VIDEO_EMBED_URL) return nothing;
    const title = translate("win_modal.youtube_tutorial");
    return html`
      <section class="text-center">
        <h3 class="mb-2 font-bold text-white" dir="auto">${title}</h3>
        <iframe class="lesson" src=${TUTORIAL_VIDEO_EMBED_URL} title=${title} allowfullscreen></iframe>
      </section>
    `;
  }

  private renderOffer(): unknown {
    // On a low, wide screen, the skins give way in a ranked match.
    if (this.compactLandscape && this.isRankedGame) return nothing;
    return renderSkinOffer(this.patternContent, this.buySkin);
  }

  private readonly buySkin = async (bought: OfferedSkin): Promise<void> => {
    // Without a successful purchase, the skin stays on offer.
    if (!(await WinModal.purchasePattern?.(bought.pattern, bought.colorPalette))) return;
    // Compares the objects themselves, so nothing is removed if a new selection has replaced the
    // list during the purchase.
    this.patternContent = this.patternContent.filter((skin) => skin !== bought);
  };

  private renderResultsButton(): unknown {
    // The constant keeps the click handler on the record that was drawn, even if `resetForMatch`
    // clears the field.
    const { results } = this;
    if (!results) return nothing;
    return html`
      <button type="button" class="result-button" @click=${() => openResults(results)}>
        ${translate("game_info_modal.title")}
      </button>
    `;
  }

  private renderRematch(): unknown {
    // Needs both a ranked match and a server that supports duels.
    const isOffered = this.isRankedGame && hasParityCapability("challengeDuels");
    return isOffered && this.rematch ? renderRematchButton(this.rematch) : nothing;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "win-modal": WinModal;
  }
}
