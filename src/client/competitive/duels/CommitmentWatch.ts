import { wasGameSessionDropped } from "../../api/routing/gameSessionPins";
import { fetchDuelActiveCommitment, fetchDuelInbox } from "../../api/services/duels";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isBlockingCommitment, resumeActiveCommitment } from "../joining/challenges";
import { repromptNegotiatingChallenge } from "../joining/duelPrompts";

const checkMs = 30_000;

/** Checks regularly whether a duel is waiting for the player, and leads the player back to it. */
export class CommitmentWatch {
  /** True during a multiplayer match. */
  isPaused = false;
  private timer?: ReturnType<typeof setInterval>;

  start(): void {
    this.stop();
    void this.checkActiveCommitment();
    this.timer = setInterval(() => void this.checkActiveCommitment(), checkMs);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  async checkActiveCommitment(): Promise<void> {
    if (this.isPaused) return;
    // Read before the request, since another duel can be accepted meanwhile.
    const challengeId = findElement("duel-challenge-start-modal")?.challengeId;
    const answer = await fetchDuelActiveCommitment();
    if (!answer.ok) return;
    const commitment = answer.data;
    const isBlocking = isBlockingCommitment(commitment);
    if (!isBlocking && !commitment.challengeId) {
      this.stop();
      // The message about the end of this duel was lost with the connection.
      if (challengeId) dispatchDocumentEvent("duel-challenge-dismiss", { challengeId });
      return;
    }
    const inbox = await fetchDuelInbox();
    if (inbox) repromptNegotiatingChallenge(inbox.readyNow);
    // The player has left this match, and can still return to it from the account page.
    if (commitment.gameId && wasGameSessionDropped(commitment.gameId)) return;
    const isKnown = inbox ? (inbox.activeGame ?? inbox.active) : commitment.challengeId;
    // Meanwhile, the player may have joined a match.
    if (isBlocking && isKnown && !this.isPaused) await resumeActiveCommitment(commitment);
  }
}
