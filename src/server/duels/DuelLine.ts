/*
 * Turns each new state of a duel into messages for one player's socket. `tell` compares the duel
 * with the record that the call before left in `told`, sends only what the difference calls for,
 * and leaves a new record for the next call. The order of calls for one duel matters, since an
 * older state told late would count as a change.
 */
import type { WebSocket } from "ws";
import type { DuelEventMessage } from "../../protocol/services/duelEvents";
import type { DuelParticipant } from "../../protocol/services/duels";
import { activeSlot } from "../site/Environment";
import { type Duel, isOpen, sideOf } from "./Duel";

/** What a player has been told of a duel. */
interface Told {
  updates: string;
  promptedAt?: number;
  launched?: string;
}

/** The socket on which one player hears of their duels. */
export class DuelLine {
  private readonly told = new Map<string, Told>();

  constructor(
    readonly playerId: string,
    private readonly socket: WebSocket,
    private readonly nameOf: (playerId: string) => Promise<DuelParticipant | undefined>,
  ) {}

  /** Says what is new, if anything is. */
  async tell(duel: Duel): Promise<void> {
    const { id: challengeId, status, gameId, rematchOf } = duel;
    const before = this.told.get(challengeId);
    const updates = JSON.stringify(duel);
    if (before?.updates === updates) return;
    const now: Told = { updates };
    // Stored before the first await, so a second call with the same duel returns early even while
    // the opponent's name is still being looked up.
    this.told.set(challengeId, now);

    const side = sideOf(duel, this.playerId);
    const isPrompted = status === "negotiating";
    if (isPrompted) now.promptedAt = duel.promptedAt;
    // `now.promptedAt` is set only while negotiating, so an ended prompt differs from the old one.
    // A renewed one does too: going from 1000 to 2000 sends a dismissal and then a prompt.
    if (before?.promptedAt && before.promptedAt !== now.promptedAt && status !== "starting") {
      this.say({ type: "duel-ready-dismiss", challengeId });
    }
    if (isPrompted && before?.promptedAt !== now.promptedAt) {
      const opponent = await this.nameOf(
        duel.players[side === "challenger" ? "challengee" : "challenger"],
      );
      this.say({
        type: "duel-ready-prompt",
        challengeId,
        opponentDisplayName: opponent?.displayName,
        opponentElo: opponent?.elo ?? undefined,
      });
    }
    if (status === "starting" && gameId) {
      now.launched = gameId;
      if (before?.launched !== gameId) {
        this.say({ type: "match-assignment", gameId, challengeId, deploymentSlot: activeSlot });
      }
    }
    if (before?.launched && status === "aborted") {
      this.say({ type: "duel-join-aborted", challengeId, gameId });
    }
    if (before && status === "forfeited") this.say({ type: "duel-forfeited", challengeId });
    if (rematchOf && status === "pending" && side === "challengee") {
      this.say({ type: "rematch-waiting", matchId: rematchOf });
    } else if (before || isOpen(duel)) {
      this.say({ type: "duel-inbox-updated" });
    }
  }

  private say(message: DuelEventMessage): void {
    // A message for a socket that is not open is dropped, not queued.
    if (this.socket.readyState === this.socket.OPEN) this.socket.send(JSON.stringify(message));
  }
}
