import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import {
  abandonDuelChallenge,
  fetchDuelInbox,
  setDuelChallengeReady,
  syncDuelChallenge,
} from "../../api/services/duels";
import { isInGame } from "../../foundation/page/playerStatus";
import { toDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { wait } from "../../foundation/wait";
import { icon } from "../../kit/icons";
import { BaseModal, type CloseOptions } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { isGameStartingModalShown } from "../../session/joining/gameStartingModal";
import { cancelGameJoinPoll, isTerminalChallengeStatus } from "../joining/duelJoins";
import { isDuelPromptSnoozed, snoozeDuelPrompt } from "../joining/duelPrompts";
import { pollGameAndJoin } from "../joining/pollGameAndJoin";
import { PageWakeLock } from "../PageWakeLock";

export type DuelChallengeStartPhase =
  /** The player has to answer. */
  | "prompt"
  | "waiting_opponent"
  /** Both players are ready, and the page waits for the match. */
  | "launching";

const maxGameIdWaitMs = 30_000;
const pollMs = 1000;
/** A player who was ready long ago may be away by now, and would lose the stake. */
const maxReadyMs = 120_000;

const readyErrorKeys: Partial<Record<string, TextKey>> = {
  insufficient_funds: "duel_challenge.insufficient_funds",
  invalid_state: "duel_challenge.invalid_state",
  no_worker: "duel_challenge.no_worker",
  player_busy: "duel_challenge.player_busy",
  ready_expired: "duel_challenge.join_timeout",
};

/** Asks the player to get ready for a duel, and joins the match when both players are ready. */
@customElement("duel-challenge-start-modal")
export class DuelChallengeStartModal extends BaseModal {
  /** Empty if there is no duel to start. */
  @state() challengeId = "";
  @state() private opponentName = "";
  @state() private opponentElo = 0;
  /** Whether the page is waiting for an answer from the service. */
  @state() private busy = false;
  @state() private phase: DuelChallengeStartPhase = "prompt";
  /** The id of the match that the page is joining. */
  @state() private launchGameId = "";

  /** Whether the service may count the player as ready. */
  private isReady = false;
  private readyRequest: Promise<unknown> = Promise.resolve();
  private promptedAt = 0;
  private launchSlot: DeploymentSlot | null = null;
  /** Each change stops an earlier call of `waitForGameIdThenJoin`. */
  private waitForGameIdToken = 0;
  private readonly wakeLock = new PageWakeLock();

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.onClose();
  }

  protected override onOpen(): void {
    this.wakeLock.acquire();
  }

  protected override onClose(): void {
    this.wakeLock.release();
    this.show("");
  }

  override close(options?: CloseOptions): void {
    // Another page or a match replaces this window.
    if (options?.restorePlayPage === false) this.withdrawReady();
    super.close(options);
  }

  private show(challengeId: string, opponentName = "", opponentElo = 0): void {
    this.waitForGameIdToken++;
    this.challengeId = challengeId;
    this.opponentName = opponentName;
    this.opponentElo = opponentElo;
    this.launchSlot = null;
    this.backToPrompt();
  }

  private backToPrompt(): void {
    this.phase = "prompt";
    this.promptedAt = Date.now();
    this.isReady = false;
    this.busy = false;
    this.launchGameId = "";
  }

  /** Closing this window means "not now". While the match is starting, only "abandon" closes it. */
  override confirmBeforeClose(): boolean {
    if (!this.canAnswer) return false;
    void this.sendNotNow();
    return true;
  }

  // Events from the services.

  @onDocument("duel-challenge-prompt")
  onPrompt({ detail }: DocumentEventMap["duel-challenge-prompt"]): void {
    const { challengeId, opponentDisplayName, opponentElo } = detail;
    if (!challengeId || isDuelPromptSnoozed(challengeId)) return;
    // During a match, this window would be invisible, but Escape would still answer "not now".
    if (isInGame() || isGameStartingModalShown()) return;
    if (this.isModalOpen && challengeId === this.challengeId) {
      if (this.phase !== "waiting_opponent") return;
      // After a lost connection, the service has forgotten that the player is ready.
      if (Date.now() - this.promptedAt < maxReadyMs) void this.onStart();
      else this.backToPrompt();
      return;
    }
    this.withdrawReady();
    this.show(challengeId, opponentDisplayName, opponentElo);
    if (!this.isModalOpen) this.open();
  }

  @onDocument("duel-challenge-dismiss")
  onDismiss({ detail }: DocumentEventMap["duel-challenge-dismiss"]): void {
    if (!this.isModalOpen || !this.isAbout(detail.challengeId)) return;
    // A player who was ready gets to know why the duel doesn't start.
    if (this.isReady && this.canAnswer) void showDuelState(this.challengeId);
    this.close();
  }

  @onDocument("duel-challenge-launch")
  onLaunch({ detail }: DocumentEventMap["duel-challenge-launch"]): void {
    if (!this.isModalOpen || detail.challengeId !== this.challengeId) return;
    this.launch(detail.gameId, detail.deploymentSlot);
  }

  /**
   * After a refused join, this event has no challenge id, and this window may already be closed.
   * Then `close` leads back to the home page.
   */
  @onDocument("duel-challenge-aborted")
  onAborted({ detail }: DocumentEventMap["duel-challenge-aborted"]): void {
    if (!this.isAbout(detail.challengeId) || this.isOtherGame(detail.gameId)) return;
    this.toast("duel_challenge.join_aborted");
    this.close();
  }

  @onDocument("join-lobby")
  onJoinLobby({ detail }: DocumentEventMap["join-lobby"]): void {
    if (this.isModalOpen && detail.source === "challenge-duel") this.close();
  }

  @onDocument("duel-challenge-join-timeout")
  onJoinTimeout({ detail }: DocumentEventMap["duel-challenge-join-timeout"]): void {
    if (this.phase !== "launching" || this.isOtherGame(detail.gameId)) return;
    this.toast("duel_challenge.join_timeout");
    this.backToPrompt();
  }

  private isAbout(challengeId: string | undefined): boolean {
    return !challengeId || challengeId === this.challengeId;
  }

  private isOtherGame(gameId: string | undefined): boolean {
    return Boolean(gameId && this.launchGameId && gameId !== this.launchGameId);
  }

  // Answers of the player.

  private get canAnswer(): boolean {
    return this.challengeId !== "" && !this.busy && this.phase !== "launching";
  }

  private readonly onStart = async (): Promise<void> => {
    const { challengeId } = this;
    if (!this.canAnswer) return;
    const readyRequest = setDuelChallengeReady(challengeId, true);
    this.readyRequest = readyRequest;
    this.isReady = true;
    const answer = await this.waitForAnswer(readyRequest);
    // The event that starts the match can arrive before this answer.
    if (!answer || this.phase === "launching") return;
    if (!answer.ok) {
      const { code, status } = answer;
      console.warn(
        `[duel-start] ready failed challenge=${challengeId} code=${code} status=${status}`,
      );
      this.toast(readyErrorKey(code));
      this.phase = "prompt";
      // Without an answer, the request may have arrived even so.
      this.isReady = code === "network";
      return;
    }
    const { status, gameId, deploymentSlot } = answer.view;
    if (status === "starting") this.launch(gameId, deploymentSlot);
    else this.phase = "waiting_opponent";
  };

  private readonly onNotNow = (): void => {
    if (this.confirmBeforeClose()) this.close();
  };

  /** A player who is elsewhere when the match starts would lose the stake. */
  private withdrawReady(): void {
    if (this.isReady && this.phase !== "launching") void this.sendNotNow();
  }

  private async sendNotNow(): Promise<void> {
    const { challengeId, readyRequest } = this;
    // Snoozes the prompt even if the service refuses the answer, because the duel may be over.
    snoozeDuelPrompt(challengeId);
    // Otherwise, "not now" could overtake "ready".
    await readyRequest;
    const answer = await setDuelChallengeReady(challengeId, false);
    if (answer.ok) return;
    console.warn(`[duel-start] not-now failed challenge=${challengeId} code=${answer.code}`);
    // If the opponent was faster, both players have paid, and get their stakes back.
    const challenge = await syncDuelChallenge(challengeId);
    const isStarting = challenge !== false && challenge.status === "starting";
    const isAbandoned = isStarting && (await abandonDuelChallenge(challengeId)) !== false;
    this.toast(isAbandoned ? "duel_challenge.join_aborted" : readyErrorKey(answer.code));
  }

  private readonly onAbandon = async (): Promise<void> => {
    if (!this.challengeId || this.busy || this.phase !== "launching") return;
    if (!confirm(translate("duel_challenge.abandon_confirm"))) return;
    if (this.launchGameId) cancelGameJoinPoll(this.launchGameId);
    this.waitForGameIdToken++;
    const answer = await this.waitForAnswer(
      abandonDuelChallenge(this.challengeId).then((challenge) => ({ ok: challenge !== false })),
    );
    if (!answer) return;
    if (answer.ok) {
      this.close();
      return;
    }
    this.toast("duel_challenge.action_failed");
    // The duel may have ended already, or the match may still start.
    if (this.phase === "launching") void this.waitForGameIdThenJoin();
  };

  /** Returns null if this window shows another duel by the time of the answer. */
  private async waitForAnswer<Answer>(request: Promise<Answer>): Promise<Answer | null> {
    const { challengeId } = this;
    this.busy = true;
    const answer = await request;
    if (challengeId !== this.challengeId) return null;
    this.busy = false;
    return answer;
  }

  // Joining the match.

  private launch(gameId: unknown, slot: unknown): void {
    this.phase = "launching";
    this.launchSlot = toDeploymentSlot(slot) ?? this.launchSlot;
    if (typeof gameId === "string" && gameId) this.beginJoin(gameId);
    else void this.waitForGameIdThenJoin();
  }

  private beginJoin(gameId: string): void {
    const { challengeId, launchSlot: deploymentSlot } = this;
    console.log(`[duel-start] launching challenge=${challengeId} game=${gameId}`);
    this.waitForGameIdToken++;
    this.launchGameId = gameId;
    void pollGameAndJoin(gameId, "challenge-duel", { challengeId, deploymentSlot });
  }

  private async waitForGameIdThenJoin(): Promise<void> {
    const token = ++this.waitForGameIdToken;
    const isOver = () => token !== this.waitForGameIdToken || this.phase !== "launching";
    const deadline = Date.now() + maxGameIdWaitMs;
    while (Date.now() < deadline) {
      const challenge = await syncDuelChallenge(this.challengeId);
      if (isOver()) return;
      if (challenge && isTerminalChallengeStatus(challenge.status)) {
        this.toast("duel_challenge.join_aborted");
        this.close();
        return;
      }
      if (challenge !== false && challenge.gameId) {
        this.launch(challenge.gameId, challenge.deploymentSlot);
        return;
      }
      await wait(pollMs);
      if (isOver()) return;
    }
    this.toast("duel_challenge.join_timeout");
    this.backToPrompt();
  }

  private toast(key: TextKey): void {
    showMessage(translate(key), "red", 4000);
  }

  // Rendering.

  override render() {
    if (!this.isModalOpen) return nothing;
    const elo = localNumber(this.opponentElo);
    return this.renderPage(
      {
        title: translate("duel_challenge.start_modal_title"),
        onBack: this.onNotNow,
        buttonClassName: this.phase === "launching" ? "invisible" : "",
      },
      html`
        <div class="app-page-scroll flex min-h-0 flex-1 flex-col overflow-y-auto p-4 lg:p-6">
          <div class="duel-ready">
            ${icon("players", "size-12 text-accent-bright")}
            <div>
              <p class="text-2xl font-bold break-words text-white"><bdi>${this.opponentName}</bdi></p>
              <p>${translate("duel_challenge.opponent_elo", { elo })}</p>
            </div>
            <p class="text-gold">${translate("duel_challenge.stake_reminder")}</p>
            ${this.renderPhase()}
          </div>
        </div>
      `,
    );
  }

  private renderPhase() {
    if (this.phase === "launching") {
      return html`
        <p class="font-bold text-white" role="status">${translate("duel_challenge.joining_game")}</p>
        <p class="text-sm">${translate("duel_challenge.launch_locked")}</p>
        ${this.renderButton("duel_challenge.abandon", this.onAbandon, true)}
      `;
    }
    return html`
      ${
        this.phase === "prompt"
          ? this.renderButton("duel_challenge.start", this.onStart)
          : html`
            <p class="font-bold text-white" role="status">
              ${translate("duel_challenge.waiting_opponent")}
            </p>
          `
      }
      ${this.renderButton("duel_challenge.not_now", this.onNotNow, true)}
    `;
  }

  private renderButton(key: TextKey, act: () => void, isSecondary = false) {
    return html`
      <button
        type="button"
        class="o-button wide ${isSecondary ? "secondary" : ""}"
        ?disabled=${this.busy}
        @click=${act}
      >
        ${translate(key)}
      </button>
    `;
  }
}

/** Tells the player whether the duel is over, or the opponent has only postponed it. */
async function showDuelState(challengeId: string): Promise<void> {
  const inbox = await fetchDuelInbox();
  const isOver = inbox && !inbox.acceptedWaiting.some(({ id }) => id === challengeId);
  const messageKey = isOver ? "join_aborted" : "opponent_not_ready";
  showMessage(translate(`duel_challenge.${messageKey}`), "red", 6000);
}

function readyErrorKey(code: string): TextKey {
  return readyErrorKeys[code] ?? "duel_challenge.action_failed";
}

declare global {
  interface HTMLElementTagNameMap {
    "duel-challenge-start-modal": DuelChallengeStartModal;
  }
}
