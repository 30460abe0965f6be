/*
 * Interprets the text that comes with a closed connection, both for the code that decides what to
 * do next and for the player who reads a message. Some reasons are compared exactly and others are
 * searched for in the lower-cased text, because they may be wrapped in a longer one. Fatality,
 * class and message are worked out independently, so a fatal reason such as "update_required" can
 * have no class.
 */
import type { TextKey } from "../../foundation/text/textKeys";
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
  // Exact and case-sensitive: "game_ended" is fatal, but "game_ended: duel_aborted" is not.
  return fatalCloseReasons.has(reason);
}

export function classifyCloseReason(reason: string): CloseReasonClass | null {
  const text = reason.toLowerCase();
  // Tested first, so a text that also contains an auth phrase still counts as ended.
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

/** Whether the server has refused the player. Otherwise the connection has failed. */
export function isRefusal(reason: string): boolean {
  return isTerminalCloseReason(reason) || classifyCloseReason(reason) === "auth";
}

/** Whether the player couldn't pay the entry fee. */
export function isPaymentCloseReason(reason: string): boolean {
  const text = reason.toLowerCase();
  return text.includes("insufficient_funds") || text.includes("wallet_reserve_failed");
}

/**
 * The two exact reasons come first, then the auth phrases, then the table. A missing or unknown
 * reason ends at the general failure text.
 */
export function closeReasonMessage(reason = ""): string {
  if (reason === "player_not_in_game") return translate("close_reason.not_in_match");
  if (reason === "wrong_worker") return translate("close_reason.reconnecting");
  const text = reason.toLowerCase();
  if (isAuthReason(text)) return translate("matchmaking_button.must_login");
  // If no entry matches, the empty array leaves `key` undefined.
  const [, key] = messages.find(([word]) => text.includes(word)) ?? [];
  return translate(key ?? "close_reason.failed");
}

/**
 * The first match wins, so "duel_aborted" must stay above "game_ended": "game_ended: duel_aborted"
 * contains both. The words must be lower case, like the text they are searched in.
 */
const messages: readonly [word: string, key: TextKey][] = [
  ["turnstile", "close_reason.not_verified"],
  ["forbidden", "close_reason.no_access"],
  ["game not found", "close_reason.missing"],
  ["game_missing", "close_reason.missing"],
  ["duel_aborted", "duel_challenge.join_aborted"],
  ["game_ended", "close_reason.ended"],
  ["insufficient_funds", "wallet.insufficient_funds"],
  ["wallet_reserve_failed", "wallet.reserve_failed"],
];

function isAuthReason(text: string): boolean {
  return ["invalid token", "unauthorized", "user me fetch failed"].some((word) =>
    text.includes(word),
  );
}
