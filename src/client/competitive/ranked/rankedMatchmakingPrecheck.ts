/*
 * Decides whether a ranked search may start, by running checks in a fixed order and stopping at
 * the first that fails. The network, the name and the server's features come before the requests
 * for the account and for an active duel. The result carries the account on success and a reason
 * code otherwise.
 */
import type { UserMeResponse } from "../../../protocol/services/account";
import { fetchDuelActiveCommitment } from "../../api/services/duels";
import { getUserMeCached, hasLinkedAccount } from "../../api/services/userMe";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { scheduleRecovery } from "../../session/recovery/connectivity";
import { ensureOnlineAfterRecovery } from "../../session/recovery/ensureOnlineAfterRecovery";
import { isBlockingCommitment, resumeActiveCommitment } from "../joining/challenges";

export interface RankedPrecheckOptions {
  /**
   * False skips only the check at the start. A network failure while asking for the active duel
   * still refuses the search.
   */
  requireNetwork?: boolean;
  /** Has to show the error itself if the name is invalid. */
  validateUsername?: () => boolean;
}

export type RankedPrecheckReason =
  | "offline"
  | "username"
  | "parity"
  | "linked_account"
  | "active_commitment"
  | "active_commitment_unavailable";

export type RankedPrecheckResult =
  { ok: true; userMe: UserMeResponse } | { ok: false; reason: RankedPrecheckReason };

/** Whether the player can search for a ranked opponent now. If not, a message tells why. */
export async function rankedMatchmakingPrecheck({
  requireNetwork = true,
  validateUsername,
}: RankedPrecheckOptions = {}): Promise<RankedPrecheckResult> {
  const refuse = (reason: RankedPrecheckReason) => ({ ok: false, reason }) as const;
  if (requireNetwork && !(await ensureOnlineAfterRecovery())) return refuse("offline");
  // Only an explicit false refuses: without a validator the call gives undefined and the check
  // passes.
  if (validateUsername?.() === false) return refuse("username");
  if (isSelfHostFeatureOff("rankedMatchmaking")) {
    showMessage(translate("self_host_ui.matchmaking_unavailable"), "yellow", 6000);
    return refuse("parity");
  }
  const userMe = await getUserMeCached();
  if (!userMe || !hasLinkedAccount(userMe)) {
    showMessage(translate("matchmaking_button.login_required"), "red", 4000);
    showPage("page-account");
    return refuse("linked_account");
  }
  const commitment = await fetchDuelActiveCommitment();
  if (commitment.ok && isBlockingCommitment(commitment.data)) {
    showMessage(translate("duel_challenge.queue_blocked"), "amber", 5000);
    // The player is led back to the duel before the caller learns of the refusal.
    await resumeActiveCommitment(commitment.data);
    return refuse("active_commitment");
  }
  // Only failed requests refuse here. Other reasons, such as an answer of unknown form, fall
  // through and allow the search.
  if (!commitment.ok && (commitment.reason === "network" || commitment.reason === "http")) {
    showMessage(translate("connection_overlay.restoring"), "amber", 4000);
    scheduleRecovery();
    return refuse("active_commitment_unavailable");
  }
  return { ok: true, userMe };
}
