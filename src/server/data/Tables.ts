/** Times are in milliseconds since the epoch; a flag is 0 or 1. */
export interface Tables {
  secrets: { name: string; value: Uint8Array };
  accounts: {
    /** By this the game knows the player. */
    id: string;
    /** By this other players do. */
    publicId: string;
    phone: string | null;
    displayName: string | null;
    /** What the name comes to for somebody who looks at it. */
    nameKey: string | null;
    isDisabled: number;
    createdAt: number;
  };
  sessions: { id: string; accountId: string; expiresAt: number };
  refreshTokens: { hash: Uint8Array; sessionId: string; generation: number; expiresAt: number };
  matches: {
    gameId: string;
    createdAt: number;
    /** What the room has to know when it comes back; see `MatchState`. */
    state: string;
    /** No turn from this one on has been sent. */
    turnLimit: number;
    endedAt: number | null;
  };
  /** Turns without intents have no row. */
  matchTurns: { gameId: string; turnNumber: number; intents: string };
  gameRecords: {
    gameId: string;
    gitCommit: string;
    /** JSON, packed with gzip. */
    record: Uint8Array;
    createdAt: number;
  };
}
