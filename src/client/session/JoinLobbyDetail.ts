import type { PublicLobbyInfo } from "../../protocol/connection/lobby";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../protocol/match/gameStart";

/** How the player joins the match. */
export type JoinSource =
  "public" | "private" | "host" | "matchmaking" | "challenge-duel" | "singleplayer" | "tutorial";

/** The detail of the document's "join-lobby" event, which starts every join. */
export interface JoinLobbyDetail {
  gameID: string;
  source?: JoinSource;
  /** For matches that start on this device. */
  gameStartInfo?: GameStartInfo;
  /** The record of a match to replay. */
  gameRecord?: GameRecord;
  publicLobbyInfo?: PublicLobbyInfo;
  /** The number of the opponent search that has led to this join. */
  joinAttemptToken?: number;
  /** Joins the same match again, because its state differed from that of the other players. */
  isDesyncResync?: boolean;
  /** Joins the same match again after a reload of the page. */
  isPinnedRecovery?: boolean;
  tutorialGatePassed?: boolean;
}

declare global {
  interface DocumentEventMap {
    "join-lobby": CustomEvent<JoinLobbyDetail>;
    "leave-lobby": CustomEvent<{ lobby?: string } | undefined>;
  }
}
