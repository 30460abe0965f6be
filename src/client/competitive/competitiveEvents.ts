/**
 * What the screens of duels and ranked matches tell one another. The events of a join stand in
 * `session/joining/`, with those who raise them.
 */
declare global {
  interface DocumentEventMap {
    /** The player need not answer the prompt of this duel any more. */
    "duel-challenge-dismiss": CustomEvent<{ challengeId?: string }>;
    /** The player has other challenges than before. */
    "duel-inbox-updated": Event;
    "open-player-profile": CustomEvent<{ publicId: string }>;
  }
}

export {};
