import type { Generated } from "kysely";
import type { AccountTables } from "./accountTables";
import type { CompetitionTables } from "./competitionTables";
import type { TutorialTables } from "./tutorialTables";

/** Times are in milliseconds since the epoch; a flag is 0 or 1. */
export interface Tables extends AccountTables, TutorialTables, CompetitionTables {
  secrets: { name: string; value: Uint8Array };
  accounts: {
    /** The persistent id. Other players must never learn it. */
    id: string;
    /** The id that other players see. */
    publicId: string;
    phone: string | null;
    displayName: string | null;
    /** See `nameKey`. No two accounts can share one. */
    nameKey: string | null;
    isDisabled: number;
    createdAt: number;
  };
  sessions: { id: string; accountId: string; expiresAt: number };
  refreshTokens: { hash: Uint8Array; sessionId: string; generation: number; expiresAt: number };
  matches: {
    gameId: string;
    createdAt: number;
    /** A `MatchState` as JSON. Empty after the end of the match. */
    state: string;
    /** Above the numbers of all turns that were sent. */
    turnLimit: number;
    /** When the turn limit last rose. */
    lastTurnAt: Generated<number | null>;
    endedAt: Generated<number | null>;
    /** A `PublicLobbyInfo` as JSON, as long as home screens show the lobby. */
    openLobby: Generated<string | null>;
    /** When the process of an open lobby last confirmed that it is still running. */
    openLobbySeenAt: Generated<number | null>;
  };
  /** Turns without intents have no row. */
  matchTurns: { gameId: string; turnNumber: number; intents: string };
  gameRecords: {
    gameId: string;
    gitCommit: string;
    /** A `GameRecord` as JSON, packed with gzip. */
    record: Uint8Array;
    createdAt: number;
  };
  /** How much each owner has added to the archive in a day. */
  archiveShares: {
    /** Days since the epoch. */
    day: number;
    /** An account's id, or the IP address of guests. */
    owner: string;
    bytes: number;
  };
  wallets: {
    playerId: string;
    /** The sum of the player's entries. */
    balance: number;
    lastClaimOn: Generated<string | null>;
  };
  coinEntries: {
    id: string;
    playerId: string;
    amount: number;
    purpose:
      | "starter"
      | "daily"
      | "entry fee"
      | "takeover"
      | "prize"
      /** From a guest to the account that the guest signed in to. */
      | "merge"
      /** From an account to its former guest, who pays for a match. */
      | "loan"
      | "invitation"
      /** For a high rank in an event. */
      | "reward"
      | "cosmetic"
      /** Bought with money. */
      | "coin pack";
    gameId: Generated<string | null>;
    createdAt: number;
  };
  /** The coins that players have paid for matches. */
  pots: {
    gameId: string;
    /** "processing" as soon as a player has reported a winner. */
    status: "pending" | "processing" | "completed";
    outcome: Generated<"settled" | "refunded_void" | null>;
    reason: Generated<string | null>;
    /** When players who could not spawn got their entry fee back. */
    spawnRefundsAt: Generated<number | null>;
  };
  /** The cosmetics that accounts own, such as "pattern:*" for all patterns. */
  flares: { accountId: string; flare: string };
  nameReports: {
    reporterId: string;
    gameId: string;
    targetId: string;
    name: string;
    reason: string;
    details: string;
    createdAt: number;
  };
}
