/*
 * Looks for a match on the server slots again and again, and dispatches the event that joins it
 * once a slot has it. One poll runs per game id, registered in maps that `cancelGameJoinPoll`
 * shares. Each attempt checks the deadline, then asks about the challenge or the matchmaking
 * assignment, and only then asks the slots. If the match moves to another game, the poll waits for
 * that game's poll, and the links between polls let a move back continue the earlier one.
 */
import type { ServerConfig } from "../../../protocol/site/serverConfig";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { checkGameExists, type GameCheck } from "../../api/routing/checkGameExists";
import { dropAssignmentOnlyPin, pinGameSessionSlot } from "../../api/routing/gameSessionPins";
import { syncDuelChallenge } from "../../api/services/duels";
import { fetchMatchmakingAssignmentStatus } from "../../api/services/matchmaking";
import { toDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { wait } from "../../foundation/wait";
import {
  activeJoinPolls,
  cancelGameJoinPoll,
  dispatchDuelJoinAborted,
  dispatchDuelJoinTimeout,
  dispatchJoinForPolledGame,
  isFailedAssignmentStatus,
  isTerminalChallengeStatus,
  type JoinPollFailure,
  joinPollControllers,
  joinSlotCandidates,
  joinPollSettings as settings,
} from "./duelJoins";

export interface JoinPollOptions {
  challengeId?: string;
  assignmentId?: string;
  deploymentSlot?: DeploymentSlot | null;
  /** Becomes part of the "join-lobby" event. */
  joinAttemptToken?: number;
}

type JoinPollSource = "challenge-duel" | "matchmaking";

/**
 * Leads from a promise in `activeJoinPolls` to its poll, so that `follow` can see which poll waits
 * for which.
 */
const polls = new WeakMap<Promise<void>, JoinPoll>();

/**
 * Waits until a game server has the match, and joins it. Events tell the result: the promise only
 * resolves when the poll has ended.
 */
export function pollGameAndJoin(
  gameId: string,
  source: JoinPollSource,
  options: JoinPollOptions = {},
): Promise<void> {
  // A repeated call gets the running promise, and its own `source` and `options` are ignored.
  const running = activeJoinPolls.get(gameId);
  if (running) {
    console.log(`[duel-join] poll already active for ${gameId}`);
    return running;
  }
  const poll = new JoinPoll(gameId, source, options);
  const done = poll.run().finally(() => {
    // After `cancelGameJoinPoll`, another poll may already run for this game.
    if (activeJoinPolls.get(gameId) !== done) return;
    activeJoinPolls.delete(gameId);
    joinPollControllers.delete(gameId);
  });
  // The `finally` callback can't run before this synchronous code is done, so the entries exist by
  // the time it compares and removes them.
  activeJoinPolls.set(gameId, done);
  joinPollControllers.set(gameId, poll.cancelling);
  polls.set(done, poll);
  return done;
}

/** The result of an attempt. `movedTo` is the id of the game that replaces this one. */
type Outcome = "end" | "again" | { movedTo: string };

class JoinPoll {
  readonly cancelling = new AbortController();
  /** The poll for the game that replaces this one. */
  private followed: JoinPoll | null = null;
  /** Set if the match has moved back to the game of this earlier poll, which then continues. */
  private returnsTo: JoinPoll | null = null;

  private serverConfig: ServerConfig | null = null;
  /**
   * Provisional: it limits how long loading the configuration is retried, and is set anew once
   * that succeeds.
   */
  private deadline = Date.now() + settings.joinPollDeadlineMs;
  private slot: DeploymentSlot | null;
  private attempts = 0;
  private misses = 0;
  private lastCheck: GameCheck | null = null;

  constructor(
    private readonly gameId: string,
    private readonly source: JoinPollSource,
    private readonly options: JoinPollOptions,
  ) {
    this.slot = toDeploymentSlot(options.deploymentSlot);
  }

  async run(): Promise<void> {
    const { signal } = this.cancelling;
    console.log(`[duel-join] looking for ${this.gameId}`);
    // The signal is looked at between attempts, and the wait isn't cut short. A cancelled poll
    // therefore ends up to one interval later.
    while (!signal.aborted) {
      const outcome = await this.attempt();
      if (outcome === "end") return;
      if (outcome === "again") await wait(settings.joinPollIntervalMs);
      else if (!(await this.follow(outcome.movedTo))) return;
    }
    console.log(`[duel-join] cancelled ${this.gameId}`);
  }

  private async attempt(): Promise<Outcome> {
    const { gameId, options } = this;
    if (Date.now() > this.deadline) {
      console.warn(`[duel-join] timeout ${gameId}`);
      dispatchDuelJoinTimeout(this.failure("timeout"));
      dropAssignmentOnlyPin(gameId);
      return "end";
    }
    const serverConfig = await this.findServerConfig();
    if (!serverConfig) return "again";
    this.attempts++;
    const isSyncDue =
      this.attempts === 1 || this.attempts % settings.joinPollChallengeSyncEvery === 0;
    // Each later stage runs only while the outcome is still "again". An ended challenge or a moved
    // match thus keeps the old game's slots from being asked.
    let outcome: Outcome = "again";
    if (options.challengeId && isSyncDue) outcome = await this.syncChallenge(options.challengeId);
    if (outcome === "again" && this.source === "matchmaking" && options.assignmentId) {
      outcome = await this.checkAssignment(options.assignmentId);
    }
    return outcome === "again" ? this.checkSlots(serverConfig) : outcome;
  }

  /** The deadline is counted from the moment when the server configuration is loaded. */
  private async findServerConfig(): Promise<ServerConfig | null> {
    if (this.serverConfig) return this.serverConfig;
    try {
      this.serverConfig = await loadServerConfig();
      this.deadline = Date.now() + settings.joinPollDeadlineMs;
    } catch (error) {
      console.warn("[duel-join] no server configuration", error);
    }
    // Null after a failure, which makes the attempt return "again", so loading is retried after
    // the interval.
    return this.serverConfig;
  }

  private async syncChallenge(challengeId: string): Promise<Outcome> {
    const challenge = await syncDuelChallenge(challengeId);
    if (!challenge) return "again";
    const { status, gameId, deploymentSlot } = challenge;
    if (isTerminalChallengeStatus(status)) {
      console.log(`[duel-join] challenge is ${status} ${this.gameId}`);
      dispatchDuelJoinAborted(this.failure(status));
      return "end";
    }
    return this.updateLocation(gameId, deploymentSlot);
  }

  private async checkAssignment(assignmentId: string): Promise<Outcome> {
    const { signal } = this.cancelling;
    // A rejected request becomes false and so "again": a passing failure doesn't end the poll.
    const reply = await fetchMatchmakingAssignmentStatus(assignmentId, signal).catch(() => false);
    if (signal.aborted) return "end";
    if (typeof reply === "boolean") return "again";
    if (reply === "auth_failed") return this.abort("unauthorized");
    // The location comes before the status: if the reply names another game, the poll follows it
    // even when the status is a failed one.
    const outcome = this.updateLocation(reply.gameId, reply.deploymentSlot);
    if (outcome !== "again" || !isFailedAssignmentStatus(reply.status)) return outcome;
    return this.abort(reply.reason || reply.status);
  }

  private updateLocation(gameId?: string | null, slot?: string | null): Outcome {
    // A reply without a known slot leaves the expected slot as it was.
    const known = toDeploymentSlot(slot);
    if (known) {
      this.slot = known;
      pinGameSessionSlot(this.gameId, known, true);
    }
    return gameId && gameId !== this.gameId ? { movedTo: gameId } : "again";
  }

  private abort(reason: string): Outcome {
    console.log(`[duel-join] aborted ${this.gameId}: ${reason}`);
    dispatchDuelJoinAborted(this.failure(reason));
    dropAssignmentOnlyPin(this.gameId);
    return "end";
  }

  private failure(reason: string): JoinPollFailure {
    const { source, gameId, slot } = this;
    const { challengeId, assignmentId } = this.options;
    return { source, gameId, challengeId, assignmentId, slot, reason };
  }

  private async checkSlots(serverConfig: ServerConfig): Promise<Outcome> {
    const { gameId, source, options, slot } = this;
    const { signal } = this.cancelling;
    // Widening only matters when one slot is expected. After enough misses there, the other slot
    // is asked too, and since `misses` then stands still, the search stays wide.
    const isWidened = slot !== null && this.misses >= settings.joinPollMissesBeforeAlternate;
    const candidates = joinSlotCandidates(gameId, slot, isWidened);
    for (const candidate of candidates) {
      const check = await checkGameExists(serverConfig, gameId, candidate, signal);
      // The poll may have been cancelled during the request, and then must not join even if the
      // game was found.
      if (signal.aborted) return "end";
      this.lastCheck = check ?? this.lastCheck;
      if (!check?.exists) continue;
      console.log(`[duel-join] found ${gameId} slot=${candidate ?? "default"}`);
      if (candidate) pinGameSessionSlot(gameId, candidate, false);
      dispatchJoinForPolledGame(gameId, source, options);
      return "end";
    }
    if (slot && !isWidened) this.misses++;
    if (this.attempts === 1 || this.attempts % settings.joinPollLogEvery === 0) {
      const slots = candidates.map((candidate) => candidate ?? "default").join(",");
      const { status = "", url = "" } = this.lastCheck ?? {};
      console.log(
        `[duel-join] still waiting attempt=${this.attempts} challenge=${options.challengeId ?? "n/a"} slots=${slots} ${status} ${url}`,
      );
    }
    return "again";
  }

  /** Waits for the poll of another game. Returns true if the match has moved back to this game. */
  private async follow(gameId: string): Promise<boolean> {
    const { signal } = this.cancelling;
    // The signal may have aborted while the attempt was waiting for a reply. A listener added to
    // it now would not fire, so the new poll would miss the cancellation.
    if (signal.aborted) return false;
    console.log(`[duel-join] following ${this.gameId} to ${gameId}`);
    dropAssignmentOnlyPin(this.gameId);
    const running = activeJoinPolls.get(gameId);
    const origin = running && polls.get(running);
    // If A follows B and B learns that the match is back in A, B stores A here and ends. That
    // resolves A's `await done`, and A polls on.
    if (origin?.isWaitingFor(this)) {
      // That poll is waiting for this one. If both waited, neither would ever end.
      this.returnsTo = origin;
      return false;
    }
    if (this.slot) pinGameSessionSlot(gameId, this.slot, true);
    const done = pollGameAndJoin(gameId, this.source, {
      ...this.options,
      deploymentSlot: this.slot,
    });
    // This link must be set before the wait, because the followed poll checks it when the match
    // moves back.
    this.followed = polls.get(done) ?? null;
    const cancelFollowed = () => cancelGameJoinPoll(gameId);
    signal.addEventListener("abort", cancelFollowed);
    await done;
    // Otherwise, cancelling this game later could stop a newer poll that has the other game's id.
    signal.removeEventListener("abort", cancelFollowed);
    const returnsTo = this.followed?.returnsTo ?? null;
    this.followed = null;
    // Passes the return along a chain. If A follows B, B follows C and the match goes back to A,
    // then C ends with A in `returnsTo`, B copies it and ends too, and A finds itself and
    // continues.
    if (returnsTo !== this) {
      this.returnsTo = returnsTo;
      return false;
    }
    // The time spent on the other game doesn't count: this poll gets its full time again.
    this.deadline = Date.now() + settings.joinPollDeadlineMs;
    return true;
  }

  /**
   * Walks along the `followed` links, so a poll that waits through several others is found as
   * well.
   */
  private isWaitingFor(poll: JoinPoll): boolean {
    return this.followed !== null && (this.followed === poll || this.followed.isWaitingFor(poll));
  }
}
