import type { JoinLobbyDetail } from "../../../session/JoinLobbyDetail";
import { type JoinAttempt, joinAttemptTracker } from "../../../session/joining/joinAttemptTracker";
import {
  isLocalJoin,
  isMultiplayerJoinSource,
  isQueueSource,
} from "../../../session/joining/joinKind";

/** One run on the way into a match. The next one, or the player, may end it at any step. */
export interface Join {
  readonly detail: JoinLobbyDetail;
  readonly isLocal: boolean;
  readonly isTutorial: boolean;
  readonly signal: AbortSignal;
  /** For matches with others, whose way is counted. */
  readonly attempt: JoinAttempt | null;
}

/** What tells the page that a join is no longer wanted. */
export interface JoinInvalidation {
  source?: string;
  gameId?: string;
  /** Searches from this number on go on. */
  joinAttemptToken?: number;
}

/** Lets one join go on at a time: the last that is wanted. */
export class JoinAdmission {
  private current = new AbortController();
  /** The lowest search whose match is still wanted, by source. */
  private readonly latestJoinAttemptTokenBySource = new Map<string, number>();

  admit(detail: JoinLobbyDetail): Join | null {
    const { gameID, source, joinAttemptToken: token } = detail;
    const isLocal = isLocalJoin(detail);
    // Before the join is counted, which would end the one that the newer search has begun.
    if (source && isQueueSource(source) && typeof token === "number") {
      if (token < (this.latestJoinAttemptTokenBySource.get(source) ?? 0)) return null;
      this.latestJoinAttemptTokenBySource.set(source, token);
    }
    let attempt: JoinAttempt | null = null;
    // Nobody has tapped twice where the page itself takes a match up again.
    const isRepeatWanted = detail.isDesyncResync || detail.isPinnedRecovery;
    if (isLocal || isRepeatWanted) joinAttemptTracker.cancel("superseded");
    if (!isLocal && isMultiplayerJoinSource(source)) {
      const begun = joinAttemptTracker.begin({ gameID, source });
      if (begun === "debounced") return null;
      attempt = begun;
    }
    this.current.abort();
    this.current = new AbortController();
    const { signal } = this.current;
    return { detail, isLocal, isTutorial: source === "tutorial", signal, attempt };
  }

  giveUp(outcome: string): void {
    this.current.abort();
    joinAttemptTracker.cancel(outcome);
  }

  /** Answers whether the player was on that way, and is no longer. */
  invalidate({ source, gameId, joinAttemptToken }: JoinInvalidation): boolean {
    if (source && joinAttemptToken !== undefined) {
      const latest = this.latestJoinAttemptTokenBySource.get(source) ?? 0;
      this.latestJoinAttemptTokenBySource.set(source, Math.max(latest, joinAttemptToken));
    }
    const attempt = joinAttemptTracker.currentAttempt();
    // The player may be on the way elsewhere by now.
    if (!attempt || attempt.source !== source) return false;
    if (gameId && gameId !== attempt.gameID) return false;
    this.giveUp("join-invalidated");
    return true;
  }
}
