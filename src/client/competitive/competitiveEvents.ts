/**
 * Events between the pages for duels, ranked matches and profiles. `joining/duelJoins.ts` declares
 * the events about failed joins.
 */
declare global {
  interface DocumentEventMap {
    /** The prompt of this duel needs no answer any more. */
    "duel-challenge-dismiss": CustomEvent<{ challengeId?: string }>;
    /** The player's challenges have changed. */
    "duel-inbox-updated": Event;
    "open-player-profile": CustomEvent<{ publicId: string }>;
  }
}

export {};
