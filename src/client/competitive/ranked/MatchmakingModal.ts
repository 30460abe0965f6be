/*
 * Runs a ranked search from the opening of the page to the joining of a match: tutorial, precheck,
 * socket, then polling for the assigned game. Server messages set `phase`, which gives the waiting
 * text and tells `onClose` how much it has to undo. A step that fails or joins must therefore set
 * `phase` before it closes the page. After each wait, a step compares its attempt number with the
 * current one and stops if they differ.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type {
  MatchmakingMatchAssignmentMessage,
  MatchmakingServerMessage,
} from "../../../protocol/services/matchmaking";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { dropAssignmentOnlyPin, pinGameSessionSlot } from "../../api/routing/gameSessionPins";
import { cancelMatchmakingAssignment } from "../../api/services/matchmaking";
import { emitAuthFailure } from "../../api/telemetry/authFailures";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { joinHooks } from "../../session/joining/joinHooks";
import { showForcedSignInPrompt } from "../../session/joining/signInPrompts";
import { scheduleRecovery } from "../../session/recovery/connectivity";
import { cancelGameJoinPoll, type JoinPollFailure } from "../joining/duelJoins";
import { pollGameAndJoin } from "../joining/pollGameAndJoin";
import { PageWakeLock } from "../PageWakeLock";
import { MatchmakingSocket } from "./MatchmakingSocket";
import {
  type MatchmakingPhase,
  matchmakingErrorKey,
  matchmakingPhaseForMessage,
  matchmakingWait,
} from "./matchmakingPhase";
import { rankedMatchmakingPrecheck } from "./rankedMatchmakingPrecheck";

/** Searches for a ranked opponent while it is open. */
@customElement("matchmaking-modal")
export class MatchmakingModal extends BaseModal {
  @state() private phase: MatchmakingPhase = "idle";
  @state() private elo = "...";

  /** Increased whenever this page opens or closes, so that steps of an earlier search stop. */
  private openAttemptId = 0;
  private socket: MatchmakingSocket | null = null;
  /**
   * The last assignment the server has named. It is needed to cancel the assignment and to
   * recognise a failure that belongs to this search.
   */
  private assignmentId?: string;
  private deploymentSlot?: DeploymentSlot;
  /** The id of the assigned match while the page is looking for it. */
  private activePollGameId: string | null = null;
  private readonly wakeLock = new PageWakeLock();

  /**
   * Removing the element must not leave the socket, the wake lock or a poll behind, so it runs the
   * same cleanup as closing.
   */
  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.onClose();
  }

  /**
   * An open page alone proves nothing, as it may have been closed and opened again during a wait.
   * A first search has number 1, closing makes it 2 and reopening 3, so the first one finds 1
   * against 3 and stops.
   */
  private isOpenAttemptCurrent(attempt: number): boolean {
    return attempt === this.openAttemptId && this.isModalOpen;
  }

  protected override onOpen(): void {
    // A second call of `open` must not start a second search.
    if (this.socket || this.activePollGameId) return;
    void this.startSearch(++this.openAttemptId);
  }

  private async startSearch(attempt: number): Promise<void> {
    const { tutorial } = joinHooks;
    const isReady = await tutorial.ensureTutorialBeforeMultiplayer({ source: "matchmaking" });
    if (!this.isOpenAttemptCurrent(attempt)) return;
    if (!isReady) {
      this.close();
      return;
    }
    this.phase = "preflight";
    this.wakeLock.acquire();
    const check = await rankedMatchmakingPrecheck({ requireNetwork: true });
    // The check may have led the player to another page, which has to stay open.
    if (!this.isOpenAttemptCurrent(attempt)) return;
    if (!check.ok) {
      this.phase = "cancelled";
      this.close();
      return;
    }
    const elo = check.userMe.player.leaderboard?.oneVone?.elo;
    // Compared with undefined, so that a rating of 0 is still shown as a number.
    this.elo = elo === undefined ? translate("matchmaking_modal.no_elo") : localNumber(elo);
    this.socket = new MatchmakingSocket({
      onConnecting: () => {
        this.phase = "connecting";
      },
      onMessage: (message) => this.handleMessage(message),
      onFailure: (code) => this.fail(code),
      onSignInMissing: (error) => this.askToSignIn(error),
    });
    this.socket.connect();
  }

  private handleMessage(message: MatchmakingServerMessage): void {
    if (message.type === "error") {
      this.fail(message.code, matchmakingPhaseForMessage(message));
      return;
    }
    // A message without an id keeps the earlier one, so that `onClose` can still cancel the
    // assignment.
    this.assignmentId = message.assignmentId ?? this.assignmentId;
    this.deploymentSlot = message.deploymentSlot ?? this.deploymentSlot;
    this.phase = matchmakingPhaseForMessage(message);
    if (message.type === "match-assignment") void this.handleMatchAssignment(message);
  }

  private fail(code: string, phase: MatchmakingPhase = "failed"): void {
    showMessage(translate(matchmakingErrorKey(code)), "red", 4000);
    // Set before closing, because `onClose` reads it: after "failed" it sends the service no
    // cancellation.
    this.phase = phase;
    this.close();
  }

  /** The prompt opens the account page in place of this one. */
  private askToSignIn(error: unknown): void {
    emitAuthFailure("matchmaking_auth_failure", error ? { error: String(error) } : {});
    if (error) scheduleRecovery();
    // Set before the prompt replaces this page, so that the cleanup finds a failed search and not
    // one to cancel.
    this.phase = "failed";
    showForcedSignInPrompt({});
  }

  private async handleMatchAssignment({
    gameId,
  }: MatchmakingMatchAssignmentMessage): Promise<void> {
    // The attempt number is copied because `openAttemptId` rises if the page closes during the
    // poll. The copy shows afterwards whether this search still counts.
    const { assignmentId, deploymentSlot, openAttemptId: attempt } = this;
    this.closeSocket();
    console.log(`matchmaking: got game ID: ${gameId}`);
    // Takes over from the closed socket as the sign of a running search, so that another call of
    // `onOpen` starts none.
    this.activePollGameId = gameId;
    if (deploymentSlot) pinGameSessionSlot(gameId, deploymentSlot, true);
    await pollGameAndJoin(gameId, "matchmaking", {
      assignmentId,
      deploymentSlot,
      joinAttemptToken: attempt,
    });
    // If the match was not found, `onDuelJoinFailed` has already closed this page.
    if (!this.isOpenAttemptCurrent(attempt)) return;
    // Has to come before `close`: in this phase `onClose` returns early and leaves the match and
    // its assignment alone.
    this.phase = "joining";
    this.close({ restorePlayPage: false });
  }

  /** The match could not be joined. The failure of a duel also ends the search. */
  @onDocument(
    "duel-challenge-join-timeout",
    "duel-challenge-aborted",
    "duel-join-timeout",
    "duel-join-aborted",
  )
  onDuelJoinFailed({
    detail: { gameId, assignmentId },
  }: CustomEvent<Partial<JoinPollFailure>>): void {
    if (!this.isModalOpen) return;
    const { activePollGameId } = this;
    // Two games conflict only if both ids are known. While "a" is polled, a failure of "b" is
    // ignored unless it carries this search's assignment id. A failure without a game id ends the
    // search, as does one that arrives before a match is assigned.
    const isOther = gameId && activePollGameId && gameId !== activePollGameId;
    // The services may have replaced the game by another one.
    const isOwn = assignmentId !== undefined && assignmentId === this.assignmentId;
    if (isOther && !isOwn) return;
    showMessage(translate("matchmaking_modal.error"), "red", 5000);
    this.close();
  }

  @onDocument("network-recovered", "session-recovered")
  reconnect(): void {
    // Only these phases wait for the socket. Once a match is assigned, the socket is null and a
    // recovery starts nothing here.
    if (this.phase === "connecting" || this.phase === "queued") this.socket?.connect();
  }

  private closeSocket(): void {
    this.socket?.close();
    this.socket = null;
  }

  /** Ends the search, unless the player is joining a match. */
  protected override onClose(): void {
    // Copied before the fields are cleared, since the decisions below need the values with which
    // the search ended.
    const { phase, assignmentId, activePollGameId } = this;
    this.wakeLock.release();
    this.openAttemptId++;
    this.closeSocket();
    this.assignmentId = undefined;
    this.deploymentSlot = undefined;
    this.activePollGameId = null;
    // The cleanup above suits each way of closing. What follows gives up the match, which a
    // joining player has to keep.
    if (phase === "joining") return;

    if (phase !== "failed") this.phase = "cancelled";
    if (activePollGameId) {
      cancelGameJoinPoll(activePollGameId);
      dropAssignmentOnlyPin(activePollGameId);
    }
    // Tests the copied phase, not the field, which may just have become "cancelled". A search
    // closed as "queued" with an assignment is therefore still reported to the service, while one
    // that had already failed or been cancelled is not.
    if (assignmentId && phase !== "cancelled" && phase !== "failed") {
      void cancelMatchmakingAssignment(assignmentId, "client_cancelled");
    }
    dispatchDocumentEvent("matchmaking-join-cancelled", {
      source: "matchmaking",
      joinAttemptToken: this.openAttemptId,
    });
  }

  override render() {
    const { textKey, color } = matchmakingWait(this.phase);
    // In these phases the footer with the cancel button is left out. At the first opening that
    // includes the wait for the tutorial, when the phase is still "idle".
    const isOver = ["idle", "joining", "failed", "cancelled"].includes(this.phase);
    return this.renderPage(
      { title: translate("matchmaking_modal.title") },
      html`
        <div
          class="app-page-scroll flex min-h-0 flex-1 flex-col items-center justify-center overflow-y-auto p-4 text-center lg:p-6"
        >
          <p class="text-lg font-bold text-white">
            ${translate("matchmaking_modal.elo", { elo: this.elo })}
          </p>
          ${this.renderLoadingSpinner(translate(textKey), color)}
        </div>
        ${
          isOver
            ? nothing
            : html`
              <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
                <div class="mx-auto max-w-xl px-4 pt-4 lg:px-6">
                  <button type="button" class="o-button secondary wide" @click=${() => this.close()}>
                    ${translate("common.cancel")}
                  </button>
                </div>
              </footer>
            `
        }
      `,
    );
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "matchmaking-modal": MatchmakingModal;
  }
}
