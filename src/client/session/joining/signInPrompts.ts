import { emitAuthFailure } from "../../api/telemetry/authFailures";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";

export interface SignInPrompt {
  message?: string;
  /** During a match, the player only sees a message, because the problem may solve itself. */
  inGame?: boolean;
  /** The problem can't solve itself, so the player has to sign in even during a match. */
  definitive?: boolean;
}

/** Called if the server doesn't accept the player's session. */
export function showForcedSignInPrompt(prompt: string | SignInPrompt): void {
  const { message, inGame, definitive } = typeof prompt === "string" ? { message: prompt } : prompt;
  if (inGame && !definitive) {
    showInGameAuthIssue(message);
    return;
  }
  emitAuthFailure("forced_sign_in_prompt", { message });
  showAmberToast(message, 4000);
  dispatchWindowEvent("auth-required");
  showPage("page-account");
}

/** Shows a message during the match, for a shorter time after the first attempt. */
export function showInGameAuthIssue(message?: string, attempt = 1): void {
  emitReconnectTelemetry("in_game_auth_issue", { attempt, message });
  showAmberToast(message, attempt === 1 ? 4000 : 2500);
}

function showAmberToast(message: string | undefined, duration: number): void {
  showMessage(message || translate("matchmaking_button.must_login"), "amber", duration);
}
