import { expect, test } from "vitest";
import { classifyCloseReason, closeReasonMessage, isFatalCloseReason } from "./closeReasons";

const failed = "Connection failed. Please try again.";

test.each([
  ["Error: INVALID TOKEN (x)", "matchmaking_button.must_login", "auth", false],
  ["wrong_worker", "Reconnecting to game server...", "worker", true],
  ["was wrong_worker", failed, null, false],
  ["update_required", failed, null, true],
  ["player_not_in_game", "You are no longer in this match.", "missing", true],
  ["Game not found", "Game no longer exists.", "missing", false],
  ["GAME_ENDED early", "This match has ended.", "ended", false],
  ["game_ended: duel_aborted", "duel_challenge.join_aborted", "ended", false],
  ["403 Forbidden", "You don't have access to this game.", null, false],
  ["", failed, null, false],
])("the reason %j", (reason, message, reasonClass, isFatal) => {
  expect(closeReasonMessage(reason)).toBe(message);
  expect(classifyCloseReason(reason)).toBe(reasonClass);
  expect(isFatalCloseReason(reason)).toBe(isFatal);
});
