/*
 * Offers two actions on a player, each behind a browser confirmation. A kick is emitted on the
 * match's bus and announced to the surrounding card by a "kicked" event. A report runs through
 * `confirmAndReport`, whose outcome `reportName` turns into a message on the page. Both need a
 * target with a client ID, and a successful action closes the dialog.
 */
import { html, type TemplateResult } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { PlayerType } from "../../../protocol/vocabulary";
import { reportInGameName } from "../../api/services/nameReports";
import { getAccountSession } from "../../api/session/session";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { translate } from "../../foundation/text/translate";
import { hudIcon } from "../../hud/panel/hudIcon";
import { SendKickPlayerIntentEvent } from "../../session/events/intentEvents";
import { renderActionButton } from "./actionButton";
import { CardDialog } from "./CardDialog";

/**
 * Counted after trimming: "  ab " has 2 characters and is refused, "abc" is accepted.
 */
const MIN_REASON_LENGTH = 3;

/**
 * Maps each outcome to the end of a translation key under `player_panel`. The keys also form the
 * return type of `confirmAndReport`, so an outcome without an entry here doesn't compile.
 */
const outcomes = {
  ok: "report_sent",
  no_auth: "report_sign_in",
  rate_limited: "report_rate_limited",
  duplicate: "report_duplicate",
  not_found: "report_not_found",
  error: "report_failed",
} as const;

/** Here the lobby's creator can kick a player or report the player's name. */
@customElement("player-moderation-modal")
export class PlayerModerationModal extends CardDialog {
  /**
   * Set by the card, which remembers kicked players, since a new dialog knows nothing of earlier
   * ones.
   */
  @property({ type: Boolean }) alreadyKicked = false;
  /**
   * True from the click to the end of the request. It disables the button and blocks a second
   * report.
   */
  @state() private isReporting = false;

  /** Null for the player at this page and for computer players. */
  private get targetClientID(): string | null {
    const isOther = this.target !== this.myPlayer && this.target.type() === PlayerType.Human;
    // `||` rather than `??`, so that an empty client ID becomes null as well.
    return (isOther && this.target.clientID()) || null;
  }

  private get canKick(): boolean {
    // The comparison with true covers a missing own player, for whom the call gives undefined.
    const isAllowed = this.myPlayer?.isLobbyCreator() === true && !this.alreadyKicked;
    return isAllowed && this.targetClientID !== null;
  }

  private readonly kick = (): void => {
    const { targetClientID, target } = this;
    // Checked again at the click, because the state can have changed since the button was drawn.
    // The null check also narrows the type for the event below.
    if (targetClientID === null || !this.canKick) return;
    if (!confirm(translate("player_panel.kick_confirm", { name: target.name() }))) return;
    this.match.eventBus.emit(new SendKickPlayerIntentEvent(targetClientID));
    // Carries the player's ID, not the client ID that the kick itself uses, because the card keeps
    // its list by player ID.
    this.dispatchEvent(new CustomEvent("kicked", { detail: { playerId: target.id() } }));
    this.closeModal();
  };

  readonly reportName = async (): Promise<void> => {
    if (this.isReporting) return;
    this.isReporting = true;
    try {
      const outcome = await this.confirmAndReport();
      // The player cancelled or gave too short a reason: no message appears, and the dialog stays
      // open.
      if (outcome === null) return;
      dispatchWindowEvent("show-message", {
        message: translate(`player_panel.${outcomes[outcome]}`),
        color: outcome === "ok" ? "green" : "red",
      });
      // After a failure the dialog stays open, so that the player can try again.
      if (outcome === "ok") this.closeModal();
    } finally {
      // Also runs after the early return above. Otherwise the button would stay disabled after a
      // cancelled report.
      this.isReporting = false;
    }
  };

  /** Returns null if the player cancels or gives no proper reason. */
  private async confirmAndReport(): Promise<keyof typeof outcomes | null> {
    // Read before the first wait, so the report concerns the player shown at the click.
    const { targetClientID, target, match } = this;
    if (targetClientID === null) return null;
    try {
      // Comes before the questions, so that nobody types a reason that can't be sent without a
      // session.
      if (!(await getAccountSession())) return "no_auth";
      // The dialog may have been removed during the wait. A confirmation would then appear for
      // something no longer on the screen.
      if (!this.isConnected || !confirm(translate("player_panel.report_confirm"))) return null;
      // A cancelled prompt gives null, which becomes an empty text and fails the length check.
      const reason = prompt(translate("player_panel.report_reason_prompt"))?.trim() ?? "";
      if (reason.length < MIN_REASON_LENGTH) return null;
      // The `await` matters: without it a rejected request would leave this `try` and never become
      // "error".
      return await reportInGameName({
        gameId: match.game.gameID(),
        targetClientId: targetClientID,
        // The setting for anonymous names makes `name()` return an invented name.
        reportedDisplayName: target.recordedName(),
        reason,
      });
    } catch (error) {
      console.warn("A name could not be reported", error);
      return "error";
    }
  }

  override render(): TemplateResult {
    const { alreadyKicked, target } = this;
    return this.renderDialog(
      html`${hudIcon("ShieldIconWhite")} ${translate("player_panel.moderation")}`,
      html`
        <p class="truncate rounded-lg bg-white/10 p-2 font-bold text-white" dir="auto" title=${target.name()}>
          ${target.name()}
        </p>
        <div class="grid gap-2 sm:grid-cols-2">
          ${renderActionButton({
            icon: "ExitIconWhite",
            label: translate(alreadyKicked ? "player_panel.kicked" : "player_panel.kick"),
            type: "red",
            disabled: !this.canKick,
            onClick: this.kick,
          })}
          ${renderActionButton({
            icon: "SirenIconWhite",
            label: translate("player_panel.report_name"),
            type: "yellow",
            disabled: this.targetClientID === null || this.isReporting,
            onClick: this.reportName,
          })}
        </div>
      `,
    );
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "player-moderation-modal": PlayerModerationModal;
  }
}
