import { translate } from "../../foundation/text/translate";

/** Reasons that the server gives when it closes a connection on purpose. */
const fatalCloseReasons = new Set([
  "game_missing",
  "player_not_in_game",
  "wrong_worker",
  "game_ended",
  "update_required",
  "slow_client_rejoin",
  "paid_seat_expired",
  "deployment_transition",
  "auth_rejected",
  "account_disabled",
  "reconnect_rate_limited",
]);

export type CloseReasonClass = "ended" | "missing" | "worker" | "auth";

export function isFatalCloseReason(reason: string): boolean {
  return fatalCloseReasons.has(reason);
}

export function classifyCloseReason(reason: string): CloseReasonClass | null {
  const text = reason.toLowerCase();
  if (text.includes("game_ended")) return "ended";
  if (reason === "game_missing" || reason === "player_not_in_game") return "missing";
  if (text.includes("game not found")) return "missing";
  if (reason === "wrong_worker") return "worker";
  return isAuthReason(text) ? "auth" : null;
}

/** Whether the game is over for this player. */
export function isTerminalCloseReason(reason: string): boolean {
  const reasonClass = classifyCloseReason(reason);
  return reasonClass === "ended" || reasonClass === "missing";
}

/** The stake of the player could not be taken. */
export function isPaymentCloseReason(reason: string): boolean {
  const text = reason.toLowerCase();
  return text.includes("insufficient_funds") || text.includes("wallet_reserve_failed");
}

export function closeReasonMessage(reason = ""): string {
  if (reason === "player_not_in_game") return "You are no longer in this match.";
  if (reason === "wrong_worker") return "Reconnecting to game server...";
  const text = reason.toLowerCase();
  if (isAuthReason(text)) return translate("matchmaking_button.must_login");
  const [, message] = messages.find(([word]) => text.includes(word)) ?? [];
  return message?.() ?? "Connection failed. Please try again.";
}

const messages: readonly [word: string, message: () => string][] = [
  ["turnstile", () => "Verification failed. Please try again."],
  ["forbidden", () => "You don't have access to this game."],
  ["game not found", () => "Game no longer exists."],
  ["game_missing", () => "Game no longer exists."],
  ["duel_aborted", () => translate("duel_challenge.join_aborted")],
  ["game_ended", () => "This match has ended."],
  ["insufficient_funds", () => translate("wallet.insufficient_funds")],
  ["wallet_reserve_failed", () => translate("wallet.reserve_failed")],
];

function isAuthReason(text: string): boolean {
  return ["invalid token", "unauthorized", "user me fetch failed"].some((word) =>
    text.includes(word),
  );
}
