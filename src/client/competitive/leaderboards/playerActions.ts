/*
 * Carries out two actions on another player of a ranking: reporting the name and sending a duel
 * challenge. Both first ask in a blocking browser dialog and stop silently if the player declines,
 * then await a service call and turn its result into a message. They share no state, and only the
 * report tells its caller how it ended.
 */
import { createDuelChallenge } from "../../api/services/duels";
import { type NameReportResult, reportDisplayName } from "../../api/services/nameReports";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { joinHooks } from "../../session/joining/joinHooks";
import { resumeActiveCommitment } from "../joining/challenges";
import { handleAlreadyCommitted } from "../joining/duelPrompts";
import { type LeaderboardEntry, nameWithoutTag } from "./LeaderboardPages";

const minReasonLength = 3;
const duelStake = 50;

/**
 * `satisfies` makes the compiler demand an entry for each possible result, so the lookup after the
 * request can't miss.
 */
const reportFeedback = {
  ok: { key: "leaderboard_modal.report_sent", color: "green" },
  no_auth: { key: "leaderboard_modal.report_sign_in", color: "red" },
  rate_limited: { key: "leaderboard_modal.report_rate_limited", color: "red" },
  duplicate: { key: "leaderboard_modal.report_duplicate", color: "red" },
  error: { key: "leaderboard_modal.report_failed", color: "red" },
} as const satisfies Record<NameReportResult, { key: string; color: string }>;

/** Asks the player for a reason and reports a name. Returns whether the service has accepted it. */
export async function reportName(entry: LeaderboardEntry): Promise<boolean> {
  if (!confirm(translate("leaderboard_modal.report_confirm"))) return false;
  // A dismissed prompt gives null, which becomes an empty text and fails the length check.
  // Trimming comes first: " ab " counts as 2 characters and ends here without a message, while
  // "abc" is sent.
  const reason = prompt(translate("leaderboard_modal.report_reason_prompt"))?.trim() ?? "";
  if (reason.length < minReasonLength) return false;
  const result = await reportDisplayName({
    targetPublicId: entry.playerId,
    surface: "leaderboard",
    reportedDisplayName: nameWithoutTag(entry),
    reason,
  }).catch((error): NameReportResult => {
    // A rejected request becomes an ordinary result, so the player sees a message and the caller
    // gets false instead of an exception.
    console.warn("The report of a name could not be sent", error);
    return "error";
  });
  const { key, color } = reportFeedback[result];
  showMessage(translate(key), color);
  return result === "ok";
}

/** Challenges another player to a duel, after the player has confirmed the stake. */
export async function challengeToDuel({
  playerId,
  username,
}: Pick<LeaderboardEntry, "playerId" | "username">): Promise<void> {
  const question = { name: username, coins: localNumber(duelStake) };
  if (!confirm(translate("duel_challenge.confirm_send", question))) return;
  const { tutorial } = joinHooks;
  // Comes before the request, so that a player who is held back here has not yet created a
  // challenge.
  if (!(await tutorial.ensureTutorialBeforeMultiplayer({ source: "challenge-duel" }))) return;
  const challenge = await createDuelChallenge(playerId);
  // The named refusals are non-empty strings and therefore truthy. They have to be compared before
  // the plain truth test below, which would otherwise announce them as sent.
  if (challenge === "already_committed") {
    await handleAlreadyCommitted(resumeActiveCommitment);
  } else if (challenge === "duplicate" || challenge === "too_many") {
    showMessage(translate(`duel_challenge.send_${challenge}`), "red", 5000);
    dispatchDocumentEvent("duel-inbox-updated");
  } else if (challenge) {
    showMessage(translate("duel_challenge.sent"), "green", 3000);
  } else {
    showMessage(translate("duel_challenge.send_failed"), "red", 4000);
  }
}
