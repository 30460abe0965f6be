/*
 * Runs each reason through the message, the class and the fatal check, which follow separate rules
 * and may disagree.
 */
import { expect, test } from "vitest";
import { classifyCloseReason, closeReasonMessage, isFatalCloseReason } from "./closeReasons";

// "was wrong_worker" shows that this reason must match exactly, while "INVALID TOKEN" is found
// inside a longer text in any case. The duel row needs its specific message to win over the
// general one for game_ended.
test.each([
  ["Error: INVALID TOKEN (x)", "matchmaking_button.must_login", "auth", false],
  ["wrong_worker", "close_reason.reconnecting", "worker", true],
  ["was wrong_worker", "close_reason.failed", null, false],
  ["player_not_in_game", "close_reason.not_in_match", "missing", true],
  ["Game not found", "close_reason.missing", "missing", false],
  ["GAME_ENDED early", "close_reason.ended", "ended", false],
  ["game_ended: duel_aborted", "duel_challenge.join_aborted", "ended", false],
  ["403 Forbidden", "close_reason.no_access", null, false],
  ["", "close_reason.failed", null, false],
])("the reason %j", (reason, message, reasonClass, isFatal) => {
  expect(closeReasonMessage(reason)).toBe(message);
  expect(classifyCloseReason(reason)).toBe(reasonClass);
  expect(isFatalCloseReason(reason)).toBe(isFatal);
});
