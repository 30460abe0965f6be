import type { JoinLobbyDetail } from "../../../session/JoinLobbyDetail";
import { type JoinAttempt, joinAttemptTracker } from "../../../session/joining/joinAttemptTracker";
import {
  isLocalJoin,
  isMultiplayerJoinSource,
  isQueueSource,
} from "../../../session/joining/joinKind";

/** One attempt to enter a match. A newer attempt or the player can abort it at any time. */
export interface Join {
  readonly detail: JoinLobbyDetail;
  readonly isLocal: boolean;
  readonly isTutorial: boolean;
  readonly signal: AbortSignal;
  /** Reports the steps of the join, for matches with other players only. */
  readonly attempt: JoinAttempt | null;
}

/** Names the joins that are no longer wanted. */
export interface JoinInvalidation {
  source?: string;
  gameId?: string;
  /** Searches for an opponent with this number or a higher one are still wanted. */
  joinAttemptToken?: number;
}

/** Allows one join at a time. Each new join aborts the one before. */
export class JoinAdmission {
  private current = new AbortController();
  /** By source, the lowest number of a search whose match is still wanted. */
  private readonly latestJoinAttemptTokenBySource = new Map<string, number>();

  admit(detail: JoinLobbyDetail): Join | null {
    const { gameID, source, joinAttemptToken: token } = detail;
    const isLocal = isLocalJoin(detail);
    // Check this before `begin` below, which would cancel the join of a newer search.
    if (source && isQueueSource(source) && typeof token === "number") {
      if (token < (this.latestJoinAttemptTokenBySource.get(source) ?? 0)) return null;
      this.latestJoinAttemptTokenBySource.set(source, token);
    }
    let attempt: JoinAttempt | null = null;
    // The tracker must not mistake a rejoin by the page itself for a double tap.
    const isRejoin = detail.isDesyncResync || detail.isPinnedRecovery;
    if (isLocal || isRejoin) joinAttemptTracker.cancel("superseded");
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

  /** Returns whether this has cancelled the current join. */
  invalidate({ source, gameId, joinAttemptToken }: JoinInvalidation): boolean {
    if (source && joinAttemptToken !== undefined) {
      const latest = this.latestJoinAttemptTokenBySource.get(source) ?? 0;
      this.latestJoinAttemptTokenBySource.set(source, Math.max(latest, joinAttemptToken));
    }
    const attempt = joinAttemptTracker.currentAttempt();
    // The player may already be joining another match.
    if (!attempt || attempt.source !== source) return false;
    if (gameId && gameId !== attempt.gameID) return false;
    this.giveUp("join-invalidated");
    return true;
  }
}
