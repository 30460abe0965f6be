import { emitAuthFailure } from "../../api/telemetry/authFailures";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";

export interface SignInPrompt {
  message?: string;
  /** A match is not left for a sign-in that may still come right by itself. */
  inGame?: boolean;
  /** It will not. */
  definitive?: boolean;
}

/** The server does not accept who the player is. */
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

/** A line over the match, shorter when it is known already. */
export function showInGameAuthIssue(message?: string, attempt = 1): void {
  emitReconnectTelemetry("in_game_auth_issue", { attempt, message });
  showAmberToast(message, attempt === 1 ? 4000 : 2500);
}

function showAmberToast(message: string | undefined, duration: number): void {
  showMessage(message || translate("matchmaking_button.must_login"), "amber", duration);
}
