import type { PublicLobbyInfo } from "../../protocol/connection/lobby";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../protocol/match/gameStart";

/** From where a player comes into a match. */
export type JoinSource =
  "public" | "private" | "host" | "matchmaking" | "challenge-duel" | "singleplayer" | "tutorial";

/** What every way into a match raises on the document as "join-lobby". */
export interface JoinLobbyDetail {
  gameID: string;
  source?: JoinSource;
  /** For matches that start on this device. */
  gameStartInfo?: GameStartInfo;
  /** A match of the archive, to be watched again. */
  gameRecord?: GameRecord;
  publicLobbyInfo?: PublicLobbyInfo;
  /** The number of the search for an opponent that this join ends. */
  joinAttemptToken?: number;
  /** The same match once more, after its state had parted from everybody else's. */
  isDesyncResync?: boolean;
  /** The same match once more, after the page was loaded anew. */
  isPinnedRecovery?: boolean;
  tutorialGatePassed?: boolean;
}

declare global {
  interface DocumentEventMap {
    "join-lobby": CustomEvent<JoinLobbyDetail>;
    "leave-lobby": CustomEvent<{ lobby?: string } | undefined>;
  }
}
