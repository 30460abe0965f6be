/*
 * Brings a player from a duel challenge into its match. The challenge's status decides between
 * joining, asking whether the player is ready, and waiting. Resuming a commitment first opens the
 * account page, then reads the inbox and continues the challenge found there. Joining only starts
 * a poll for the game, which goes on after these functions have returned.
 */
import type { DuelActiveCommitment, DuelChallenge } from "../../../protocol/services/duels";
import { fetchDuelInbox, syncDuelChallenge } from "../../api/services/duels";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isInGame } from "../../foundation/page/playerStatus";
import { toDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { isLiveChallengeStatus, promptDuelReady } from "./duelPrompts";
import { pollGameAndJoin } from "./pollGameAndJoin";

/** Takes the next step of a challenge. Returns "waiting" if the opponent has to act first. */
export async function continueChallenge(
  challenge: DuelChallenge,
): Promise<"none" | "prompt" | "waiting"> {
  const { id, status, gameId, deploymentSlot } = challenge;
  if (isLiveChallengeStatus(status)) {
    // Without a game id there is nothing to join yet. The result is "none" either way, because it
    // does not report the join.
    if (gameId) joinDuel(gameId, id, deploymentSlot);
    return "none";
  }
  if (status === "negotiating") {
    promptDuelReady(challenge);
    return "prompt";
  }
  if (status !== "accepted") return "none";
  // Asks the services for the current state, and the prompt uses their answer instead of the
  // challenge passed in. Either promptReady or the status "negotiating" is enough to prompt. A
  // failed sync gives "none", not "waiting".
  const synced = await syncDuelChallenge(id);
  if (!synced) return "none";
  if (!synced.promptReady && synced.status !== "negotiating") return "waiting";
  promptDuelReady(synced);
  return "prompt";
}

function joinDuel(gameId: string, challengeId: string, slot: string | null | undefined): void {
  const deploymentSlot = toDeploymentSlot(slot);
  void pollGameAndJoin(gameId, "challenge-duel", { challengeId, deploymentSlot });
}

/** Whether a duel keeps the player from joining other matches. */
export function isBlockingCommitment(commitment: DuelActiveCommitment): boolean {
  const { active, blocksMatchmaking, status = "" } = commitment;
  // An explicit blocksMatchmaking wins, even if it is false. Only when it is null or undefined do
  // the active flag and a live status decide together.
  return blocksMatchmaking ?? (active && isLiveChallengeStatus(status));
}

/** Leads the player back to a duel that keeps the player from joining other matches. */
export async function resumeActiveCommitment(commitment: DuelActiveCommitment): Promise<void> {
  if (!isBlockingCommitment(commitment) || isInGame()) return;
  const { challengeId, gameId, deploymentSlot } = commitment;
  // Otherwise, the "Duel ready" window would answer "not now" when the account page replaces it.
  dispatchDocumentEvent("duel-challenge-launch", { challengeId, gameId, deploymentSlot });
  showPage("page-account");
  findElement("account-modal")?.open();
  if (!challengeId) return;
  const inbox = await fetchDuelInbox();
  // A running game takes precedence over a challenge that is merely active.
  const live = inbox && (inbox.activeGame ?? inbox.active);
  // The inbox may hold a different challenge, so the ids have to match. If they differ or the
  // inbox could not be fetched, the commitment's own game id is used, if it has one.
  if (live && live.id === challengeId) await continueChallenge(live);
  else if (gameId) joinDuel(gameId, challengeId, deploymentSlot);
}

const statusKeys: Partial<Record<string, TextKey>> = {
  pending: "duel_challenge.status_pending",
  accepted: "duel_challenge.status_accepted",
  negotiating: "duel_challenge.status_negotiating",
  starting: "duel_challenge.status_starting",
  in_game: "duel_challenge.status_in_game",
};

export function challengeStatusLabel(status: string): string {
  // A status without a text is returned unchanged, so the label shows the raw word.
  const key = statusKeys[status];
  return key ? translate(key) : status;
}
