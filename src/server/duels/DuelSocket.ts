/*
 * Keeps one player's page in step with their duels by sending messages over its socket. The caller
 * may pass the same duel many times, as `DuelWatch` does with its overlapping reads, and `notify`
 * stays silent when the JSON equals the last version in `notified`. Otherwise it stores the new
 * version first, and derives the messages from the step between the two.
 */
import type { WebSocket } from "ws";
import type { DuelEventMessage } from "../../protocol/services/duelEvents";
import type { DuelParticipant } from "../../protocol/services/duels";
import { activeSlot } from "../site/Environment";
import { type Duel, isOpen, sideOf } from "./Duel";

/** What a socket has sent about one duel. */
interface Notified {
  /** The duel as JSON. */
  duel: string;
  promptedAt?: number;
  launched?: string;
}

/** Tells a player about changes of their duels. */
export class DuelSocket {
  private readonly notified = new Map<string, Notified>();

  constructor(
    readonly playerId: string,
    private readonly socket: WebSocket,
    private readonly nameOf: (playerId: string) => Promise<DuelParticipant | undefined>,
  ) {}

  /** Sends what has changed since the last call. */
  async notify(duel: Duel): Promise<void> {
    const { id: challengeId, status, gameId, rematchOf } = duel;
    const before = this.notified.get(challengeId);
    const json = JSON.stringify(duel);
    if (before?.duel === json) return;
    const after: Notified = { duel: json };
    this.notified.set(challengeId, after);

    const side = sideOf(duel, this.playerId);
    const isPrompted = status === "negotiating";
    if (isPrompted) after.promptedAt = duel.promptedAt;
    // No dismissal goes out when the duel starts, since the assignment below takes over from the
    // prompt.
    if (before?.promptedAt && before.promptedAt !== after.promptedAt && status !== "starting") {
      this.send({ type: "duel-ready-dismiss", challengeId });
    }
    if (isPrompted && before?.promptedAt !== after.promptedAt) {
      const opponent = await this.nameOf(
        duel.players[side === "challenger" ? "challengee" : "challenger"],
      );
      this.send({
        type: "duel-ready-prompt",
        challengeId,
        opponentDisplayName: opponent?.displayName,
        opponentElo: opponent?.elo ?? undefined,
      });
    }
    if (status === "starting" && gameId) {
      // Not carried over from `before`, so it is missing once the status has moved on to in_game.
      // A later abort then sends no duel-join-aborted.
      after.launched = gameId;
      if (before?.launched !== gameId) {
        this.send({ type: "match-assignment", gameId, challengeId, deploymentSlot: activeSlot });
      }
    }
    if (before?.launched && status === "aborted") {
      this.send({ type: "duel-join-aborted", challengeId, gameId });
    }
    // Without an earlier record, a duel that is already over causes no message here or below, so a
    // page opened later hears nothing of old results.
    if (before && status === "forfeited") this.send({ type: "duel-forfeited", challengeId });
    if (rematchOf && status === "pending" && side === "challengee") {
      this.send({ type: "rematch-waiting", matchId: rematchOf });
    } else if (before || isOpen(duel)) {
      this.send({ type: "duel-inbox-updated" });
    }
  }

  private send(message: DuelEventMessage): void {
    if (this.socket.readyState === this.socket.OPEN) this.socket.send(JSON.stringify(message));
  }
}
