import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { isTemplateResult, TemplateResultType } from "lit/directive-helpers.js";
import { GameType } from "../../../protocol/vocabulary";
import { isJoiningDuel, onPlayerStatusChange } from "../../foundation/page/playerStatus";
import type { MessageRequest } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import { isTutorialMode } from "../../session/match/tutorialMode";
import { shouldShowOverlay } from "../../session/overlay/connectionOverlay";
import { ownSpawnArea, spawnPhaseSecondsLeft } from "../../session/view/spawnAreas";
import { MatchElement } from "../panel/MatchElement";

const DEFAULT_TOAST_MS = 2000;
const IMMUNITY_NOTICE_TICKS = 100;

/**
 * Shows a toast with a message of any screen, and a banner with the state of the match, such as
 * a pause.
 */
@customElement("heads-up-message")
export class HeadsUpMessage extends MatchElement {
  /** In ticks. A shorter delay of the match is not shown. */
  private static readonly CATCHING_UP_SHOW_THRESHOLD = 10;

  @state() private toastMessage: string | TemplateResult | null = null;
  @state() private toastColor: "red" | "green" = "green";
  private toastTimer: ReturnType<typeof setTimeout> | undefined;

  @state() private banner: string | null = null;
  private catchingUpTicks = 0;

  constructor() {
    super();
    onPlayerStatusChange(isJoiningDuel, () => this.requestUpdate());
  }

  override disconnectedCallback(): void {
    clearTimeout(this.toastTimer);
    this.toastMessage = null;
    super.disconnectedCallback();
  }

  @onWindow("show-message")
  showToast(event: CustomEvent<Partial<MessageRequest> | null>): void {
    const { message, color, duration } = event.detail ?? {};
    if (typeof message !== "string" && !isTemplateResult(message, TemplateResultType.HTML)) return;
    this.toastMessage = message;
    this.toastColor = color === "red" ? "red" : "green";
    clearTimeout(this.toastTimer);
    this.toastTimer = setTimeout(
      () => {
        this.toastMessage = null;
      },
      Number.isFinite(duration) ? duration : DEFAULT_TOAST_MS,
    );
  }

  protected override resetForMatch(): void {
    this.catchingUpTicks = 0;
    this.banner = null;
  }

  tick(): void {
    if (!this.match) return;
    const { game } = this.match;
    const lags = this.isSingleplayer() && !game.config().isReplay() && game.isCatchingUp();
    this.catchingUpTicks = lags ? this.catchingUpTicks + 1 : 0;
    this.banner = this.getMessage();
  }

  /** After the match there are no ticks that would remove the banner. */
  destroy(): void {
    this.banner = null;
  }

  private isLagging(): boolean {
    return this.catchingUpTicks >= HeadsUpMessage.CATCHING_UP_SHOW_THRESHOLD;
  }

  /** Draws the banner again: a paused match has no tick that would do so. */
  @onWindow("game-connection-state")
  followConnection(): void {
    this.requestUpdate();
  }

  /** Null while there is nothing to show. */
  private getMessage(): string | null {
    if (!this.match) return null;
    const { game } = this.match;
    const rules = game.config();
    if (this.isLagging()) return translate("heads_up_message.catching_up");
    if (game.isPaused()) {
      return this.isSingleplayer()
        ? translate("heads_up_message.singleplayer_game_paused")
        : translate("heads_up_message.multiplayer_game_paused");
    }
    if (!game.inSpawnPhase()) {
      const isImmunityNew =
        rules.hasExtendedSpawnImmunity() &&
        game.isSpawnImmunityActive() &&
        game.ticks() - rules.numSpawnPhaseTurns() < IMMUNITY_NOTICE_TICKS;
      if (!isImmunityNew) return null;
      const seconds = localNumber(Math.round(rules.spawnImmunityDuration() / 10));
      return translate("heads_up_message.pvp_immunity_active", { seconds });
    }
    // The tutorial has its own instructions. In a replay, all places are already chosen.
    if (isTutorialMode() || rules.isReplay()) return null;
    if (rules.isRandomSpawn()) return translate("heads_up_message.random_spawn");
    const me = game.myPlayer();
    if (!me) return null;
    const seconds = localNumber(spawnPhaseSecondsLeft(game));
    if (me.hasSpawned()) return translate("heads_up_message.match_starts_in", { seconds });
    return ownSpawnArea(game)
      ? translate("heads_up_message.choose_spawn_with_countdown", { seconds })
      : translate("heads_up_message.choose_spawn_anywhere", { seconds });
  }

  private isSingleplayer(): boolean {
    return this.match?.game.config().gameConfig().gameType === GameType.Singleplayer;
  }

  // Clicks go through the messages to the map, so that players can choose a place under them.
  override render(): TemplateResult {
    // While the page reconnects, its state of the match is old.
    const banner = this.isLagging() || !shouldShowOverlay() ? this.banner : null;
    return html`
      <div dir="ltr" class="pointer-events-none text-center font-medium text-white">
        <div
          role="status"
          class="fixed inset-x-0 top-[calc(env(safe-area-inset-top)+1rem)] z-[10000] flex justify-center"
        >
          ${this.renderMessage()}
        </div>
        ${
          banner === null
            ? nothing
            : html`
              <div class="match-notice">
                <div class="hud-panel max-w-xl px-4 py-2 text-balance">
                  <span dir="auto">${banner}</span>
                </div>
              </div>
            `
        }
      </div>
    `;
  }

  private renderMessage() {
    if (this.toastMessage !== null) return this.renderToast(this.toastMessage, this.toastColor);
    // The opponent may take a while to join, and the home screen does not show this wait.
    return isJoiningDuel()
      ? this.renderToast(translate("duel_challenge.joining_game"), "green")
      : nothing;
  }

  private renderToast(message: string | TemplateResult, color: "red" | "green"): TemplateResult {
    const tint =
      color === "red" ? "border-red-400/50 bg-[#5c1a20]" : "border-green-400/40 bg-[#124a30]";
    return html`
      <div
        class="max-w-[90vw] min-w-[200px] rounded-xl border px-4 py-2.5 wrap-anywhere shadow-raised
          transition-opacity duration-calm starting:opacity-0 ${tint}"
      >
        ${typeof message === "string" ? html`<span dir="auto">${message}</span>` : message}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "heads-up-message": HeadsUpMessage;
  }
}
