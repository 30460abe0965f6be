import type { Generated } from "kysely";
import type { AccountTables } from "./accountTables";
import type { CompetitionTables } from "./competitionTables";
import type { TutorialTables } from "./tutorialTables";

/** Times are in milliseconds since the epoch; a flag is 0 or 1. */
export interface Tables extends AccountTables, TutorialTables, CompetitionTables {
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
    /** What the room has to know when it comes back; see `MatchState`. Empty after its end. */
    state: string;
    /** No turn from this one on has been sent. */
    turnLimit: number;
    endedAt: Generated<number | null>;
    /** What the home screens show of a public lobby, as long as players can come in. */
    openLobby: Generated<string | null>;
    /** When its process last said that it is still there. */
    openLobbySeenAt: Generated<number | null>;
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
  /** How much of the archive each owner has filled in a day. */
  archiveShares: {
    /** Since the epoch. */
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
      /** From a guest to the account that the guest became. */
      | "merge"
      | "invitation"
      /** For a place in an event. */
      | "reward"
      | "cosmetic"
      /** Bought with money. */
      | "coin pack";
    gameId: Generated<string | null>;
    createdAt: number;
  };
  /** The matches that coins hang on. */
  pots: {
    gameId: string;
    /** It is being settled as soon as somebody says that the match is won. */
    status: "pending" | "processing" | "completed";
    outcome: Generated<"settled" | "refunded_void" | null>;
    reason: Generated<string | null>;
    /** When those got their fee back whom the match had no place for. */
    spawnRefundsAt: Generated<number | null>;
  };
  /** What accounts own, as the rules of cosmetics write it. */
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
