/*
 * Shows the player's duels and sends the answers to the duel service. Data enters through
 * `refresh`, which stores the fetched inbox in reactive state, and Lit then draws it: urgent duels
 * first, then open challenges received and sent. Most actions call the service and load the inbox
 * again, so the display follows the service and is not edited locally. Rejoining a match works
 * through page events instead: `rejoin` notes the match id and starts polling, and a join or
 * timeout event clears it. A timeout also marks the challenge, which makes the button for
 * abandoning it appear.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { DuelChallenge, DuelInbox } from "../../../protocol/services/duels";
import {
  abandonDuelChallenge,
  acceptDuelChallenge,
  cancelDuelChallenge,
  declineDuelChallenge,
  fetchDuelInbox,
  syncDuelChallenge,
  withdrawDuelChallenge,
} from "../../api/services/duels";
import { getAccountSession } from "../../api/session/session";
import { findElement } from "../../foundation/page/findElement";
import { isSelfHostFeatureOff, toDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey, TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";
import { joinHooks } from "../../session/joining/joinHooks";
import {
  challengeStatusLabel,
  continueChallenge,
  resumeActiveCommitment,
} from "../joining/challenges";
import {
  challengeExpiryText,
  challengeOpponentName,
  endDuelPromptSnooze,
  handleAlreadyCommitted,
  isLiveChallengeStatus,
  isOpenChallengeStatus,
  promptDuelReady,
  repromptNegotiatingChallenge,
} from "../joining/duelPrompts";
import { pollGameAndJoin } from "../joining/pollGameAndJoin";

/**
 * The word itself becomes a CSS class of the button in `renderButton`.
 */
type ButtonStyle = "main" | "outlined" | "danger";

/** The player's duels and challenges, with buttons for each of them. Part of the account page. */
@customElement("duel-challenge-inbox")
export class DuelChallengeInbox extends LitElement {
  /**
   * False before the first load, for a signed-out player and after a failed request. `loadFailed`
   * tells the last case from the others.
   */
  @state() private inbox: DuelInbox | false = false;
  /**
   * Starts as true, so the first render shows the loading line and not "no challenges".
   */
  @state() private loading = true;
  @state() private loadFailed = false;
  /** The id of the match that the page is trying to join. Empty if there is none. */
  @state() private rejoinGameId = "";
  /** The challenges whose matches could not be found. The player may abandon them. */
  @state() private timedOutChallengeIds: ReadonlySet<string> = new Set();

  /**
   * The number of the latest `refresh` call. It isn't reactive state, because nothing on the page
   * depends on it.
   */
  private loadCount = 0;

  /**
   * Renders into the element itself, without a shadow root, so that the style sheets of the page
   * reach the content.
   */
  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    void this.refresh();
  }

  @onDocument("duel-inbox-updated", "duel-challenge-aborted", "session-recovered")
  async refresh(): Promise<void> {
    // Several events can start overlapping loads. Each call keeps its own number and gives up
    // after an await if a newer call has begun. For example, if call 2 starts while call 1 waits,
    // call 1 finds 1 !== 2 and leaves the state to call 2.
    const load = ++this.loadCount;
    if (isSelfHostFeatureOff("challengeDuels")) {
      this.loading = false;
      return;
    }
    const isSignedIn = (await getAccountSession()) !== false;
    if (load !== this.loadCount) return;
    // For a signed-in player this turns true again on each refresh, so the lists give way to the
    // loading line until the answer arrives. For a signed-out player it ends the loading.
    this.loading = isSignedIn;
    this.loadFailed = false;
    if (!isSignedIn) {
      this.inbox = false;
      return;
    }
    const inbox = await fetchDuelInbox();
    if (load !== this.loadCount) return;
    this.inbox = inbox;
    // Without this flag, a failed request would look like an empty inbox.
    this.loadFailed = !inbox;
    this.loading = false;
    // Comes after the last check of the load number, so an outdated answer can't prompt the
    // player.
    if (inbox) repromptNegotiatingChallenge(inbox.readyNow);
  }

  // Actions of the player.

  async accept(challengeId: string): Promise<void> {
    const { tutorial } = joinHooks;
    // If the tutorial step isn't passed, nothing is sent and the challenge stays as it was.
    if (!(await tutorial.ensureTutorialBeforeMultiplayer({ source: "challenge-duel" }))) return;
    const accepted = await acceptDuelChallenge(challengeId);
    // This result is a non-empty string and therefore truthy. It has to be checked before
    // `!accepted`, or it would pass for a success.
    if (accepted === "already_committed") {
      await handleAlreadyCommitted(resumeActiveCommitment);
      return;
    }
    if (!accepted) {
      this.reportFailure();
      return;
    }
    // If the opponent is online, the service can start the duel now.
    await syncDuelChallenge(challengeId);
    // Waits for the sync above, so that the inbox is read with the status that the sync may have
    // changed.
    await this.refresh();
  }

  async decline(challengeId: string): Promise<void> {
    await this.finish(declineDuelChallenge(challengeId));
  }

  async cancel(challengeId: string): Promise<void> {
    // `finish` has already reported a failure, so only the success needs a message here.
    if (await this.finish(cancelDuelChallenge(challengeId))) {
      this.toast(translate("duel_challenge.cancel_sent"));
    }
  }

  async withdraw(challengeId: string): Promise<void> {
    if (!confirm(translate("duel_challenge.withdraw_confirm"))) return;
    await this.finish(withdrawDuelChallenge(challengeId));
  }

  async abandonMissingGame(challengeId: string): Promise<void> {
    if (!(await this.finish(abandonDuelChallenge(challengeId)))) return;
    // Runs only after a success. After a refusal the mark stays, and with it the button for
    // another try.
    this.markTimedOut(challengeId, false);
    this.toast(translate("duel_challenge.join_aborted"), "red");
  }

  /** Shows an error and returns false if the service has refused the action. */
  private async finish(action: Promise<DuelChallenge | false>): Promise<boolean> {
    // The request is already running when it is passed in; this only waits for its result. The
    // refresh below isn't awaited, so the caller can show its message without waiting for the new
    // inbox.
    const isDone = (await action) !== false;
    if (isDone) void this.refresh();
    else this.reportFailure();
    return isDone;
  }

  async continueActive(challenge: DuelChallenge): Promise<void> {
    // The match gets a new chance, so the button for abandoning it disappears until another
    // timeout.
    this.markTimedOut(challenge.id, false);
    // The player wants to continue the duel, so an earlier "not now" no longer counts.
    endDuelPromptSnooze(challenge.id);
    if ((await continueChallenge(challenge)) === "waiting") {
      this.toast(translate("duel_challenge.waiting_opponent_online"), "amber");
    }
    await this.refresh();
  }

  start(challenge: DuelChallenge): void {
    // The start window ignores prompts for a snoozed duel, so the snooze has to end first.
    endDuelPromptSnooze(challenge.id);
    promptDuelReady(challenge);
  }

  rejoin(gameId: string, challengeId: string, slot?: string): void {
    // Set before the polling starts, because both event handlers below compare against it. It also
    // disables the rejoin button of this match.
    this.rejoinGameId = gameId;
    this.toast(translate("duel_challenge.joining_game"), "amber");
    findElement("account-modal")?.close();
    const deploymentSlot = toDeploymentSlot(slot);
    // Not awaited: the outcome arrives as a "join-lobby" or "duel-challenge-join-timeout" event.
    void pollGameAndJoin(gameId, "challenge-duel", { challengeId, deploymentSlot });
  }

  @onDocument("join-lobby")
  handleJoin({ detail }: DocumentEventMap["join-lobby"]): void {
    // Joins from other sources, or of other matches, leave the button in its joining state.
    if (detail.source === "challenge-duel" && detail.gameID === this.rejoinGameId) {
      this.rejoinGameId = "";
    }
  }

  @onDocument("duel-challenge-join-timeout")
  handleJoinTimeout({ detail }: DocumentEventMap["duel-challenge-join-timeout"]): void {
    const { gameId, challengeId } = detail;
    // Ignores timeouts while no rejoin is running, and those that name another match. An event
    // without a match id counts as being about the current one.
    if (!this.rejoinGameId || (gameId && gameId !== this.rejoinGameId)) return;
    if (challengeId) this.markTimedOut(challengeId, true);
    this.rejoinGameId = "";
    this.toast(translate("duel_challenge.join_timeout"), "red");
  }

  private markTimedOut(challengeId: string, isTimedOut: boolean): void {
    // Lit compares state by identity. Adding to the existing set would change nothing on the page,
    // so each change builds a new set.
    const ids = new Set(this.timedOutChallengeIds);
    if (isTimedOut) ids.add(challengeId);
    else ids.delete(challengeId);
    this.timedOutChallengeIds = ids;
  }

  private reportFailure(): void {
    this.toast(translate("duel_challenge.action_failed"), "red");
  }

  toast(message: string, color = "green"): void {
    showMessage(message, color, 4000);
  }

  // Rendering.

  override render() {
    if (isSelfHostFeatureOff("challengeDuels")) return nothing;
    return html`
      <div class="flex flex-col gap-2 text-start">
        ${this.loading ? nothing : this.renderUrgentDuels()}
        ${this.renderHeading("duel_challenge.inbox_title")}
        ${
          this.loading
            ? this.renderLine("duel_challenge.inbox_loading")
            : this.renderList("incoming", "duel_challenge.inbox_empty")
        }
        ${this.renderHeading("duel_challenge.outbox_title")}
        ${this.loading ? nothing : this.renderList("outgoing", "duel_challenge.outbox_empty")}
      </div>
    `;
  }

  private renderHeading(key: TextKey) {
    return html`<h3 class="mt-3 font-bold text-white first:mt-0">${translate(key)}</h3>`;
  }

  private renderLine(key: TextKey) {
    return html`<p class="text-sm text-ink-quiet">${translate(key)}</p>`;
  }

  /** The duels that need the player now. */
  private renderUrgentDuels() {
    const { inbox } = this;
    if (!inbox) return nothing;
    // `activeGame` wins over `active`. If it is present but its status isn't live, `active` isn't
    // tried, and no live duel is shown.
    const live = inbox.activeGame ?? inbox.active;
    // A constant keeps its non-null type inside the click handlers below, which a property of
    // `inbox` wouldn't.
    const { readyNow } = inbox;
    return html`
      ${live && isLiveChallengeStatus(live.status) ? this.renderLiveDuel(live, inbox) : nothing}
      ${
        readyNow?.status === "negotiating"
          ? this.renderUrgentDuel(
              readyNow,
              "duel_challenge.ready_title",
              html`
                ${this.renderButton("start", "main", () => this.start(readyNow))}
                ${this.renderButton("withdraw", "outlined", () => this.withdraw(readyNow.id))}
              `,
            )
          : nothing
      }
    `;
  }

  private renderLiveDuel(duel: DuelChallenge, { otherOpenCount = 0 }: DuelInbox) {
    const { id, gameId, deploymentSlot } = duel;
    // Only matters for a duel with a match id; without one, no buttons are drawn at all.
    const isJoining = gameId === this.rejoinGameId;
    const buttons = gameId
      ? html`
          ${this.renderButton(
            isJoining ? "joining_game" : "rejoin_duel",
            "main",
            () => this.rejoin(gameId, id, deploymentSlot),
            isJoining,
          )}
          ${
            this.timedOutChallengeIds.has(id)
              ? this.renderButton("abandon", "danger", () => this.abandonMissingGame(id))
              : nothing
          }
        `
      : nothing;
    // A missing count was read as 0, so the warning needs at least one other open duel.
    const warning =
      otherOpenCount > 0
        ? html`<p class="text-sm text-warn">${translate("duel_challenge.multiple_live_warning")}</p>`
        : nothing;
    return this.renderUrgentDuel(duel, "duel_challenge.active_game_title", buttons, warning);
  }

  private renderUrgentDuel(
    duel: DuelChallenge,
    titleKey: TextKey,
    buttons: unknown,
    warning: unknown = nothing,
  ) {
    // `bdi` isolates the text direction of the name, so a right-to-left name can't reorder the
    // status beside it.
    return html`
      <section class="duel-call">
        <h3 class="font-bold text-white">${translate(titleKey)}</h3>
        ${warning}
        <p>
          <bdi class="font-bold text-white">${challengeOpponentName(duel, duel.role)}</bdi>
          · ${challengeStatusLabel(duel.status)}
        </p>
        <div class="duel-buttons">${buttons}</div>
      </section>
    `;
  }

  private renderList(list: "incoming" | "outgoing", emptyKey: TextKey) {
    // `render` calls this once for each list, so after a failed load both headings get the error
    // and a retry button.
    if (this.loadFailed) {
      return html`
        ${this.renderLine("duel_challenge.inbox_load_failed")}
        <div class="duel-buttons">
          ${this.renderButton("inbox_retry", "outlined", () => this.refresh())}
        </div>
      `;
    }
    // For a signed-out player `inbox` is false without a failure, and the list shows its empty
    // text.
    const challenges = this.inbox ? this.inbox[list] : [];
    // Filtering comes before the check for emptiness: a list that holds only closed challenges
    // also shows the empty text.
    const open = challenges.filter(({ status }) => isOpenChallengeStatus(status));
    if (open.length === 0) return this.renderLine(emptyKey);
    return html`
      <ul class="flex flex-col gap-2">
        ${open.map((challenge) => this.renderChallenge(challenge, list === "incoming"))}
      </ul>
    `;
  }

  private renderChallenge(challenge: DuelChallenge, isReceived: boolean) {
    // The row names the other player: the challenger of a received challenge, the challengee of a
    // sent one.
    const { challenger, challengee, stakeCoins, status, expiresAt } = challenge;
    const coins = localNumber(stakeCoins);
    return html`
      <li class="duel-row">
        <div class="min-w-0">
          <p>
            <bdi class="font-bold text-white">${(isReceived ? challenger : challengee).displayName}</bdi>
            · ${translate("duel_challenge.stake_line", { coins })}
          </p>
          <p class="text-sm text-ink-quiet">
            ${challengeStatusLabel(status)} · ${challengeExpiryText(expiresAt)}
          </p>
        </div>
        <div class="duel-buttons">${this.renderChoices(challenge, isReceived)}</div>
      </li>
    `;
  }

  private renderChoices(challenge: DuelChallenge, isReceived: boolean) {
    const { id, status } = challenge;
    // A pending challenge is accepted or declined by its receiver and cancelled by its sender.
    // After that both can continue, but only the sender also gets "withdraw" here.
    const isPending = status === "pending";
    if (isReceived && isPending) {
      return html`
        ${this.renderButton("accept", "main", () => this.accept(id))}
        ${this.renderButton("decline", "outlined", () => this.decline(id))}
      `;
    }
    if (isPending) return this.renderButton("cancel", "outlined", () => this.cancel(id));
    return html`
      ${this.renderButton("continue_duel", "main", () => this.continueActive(challenge))}
      ${isReceived ? nothing : this.renderButton("withdraw", "outlined", () => this.withdraw(id))}
    `;
  }

  private renderButton(
    text: TextKeyPart<"duel_challenge.">,
    style: ButtonStyle,
    act: () => unknown,
    isDisabled = false,
  ) {
    // The text is the last part of a translation key: "accept" becomes "duel_challenge.accept".
    return html`
      <button type="button" class="contest-button ${style}" ?disabled=${isDisabled} @click=${act}>
        ${translate(`duel_challenge.${text}`)}
      </button>
    `;
  }
}

declare global {
  // Gives `querySelector` and similar calls the right element type for this tag name.
  interface HTMLElementTagNameMap {
    "duel-challenge-inbox": DuelChallengeInbox;
  }
}
