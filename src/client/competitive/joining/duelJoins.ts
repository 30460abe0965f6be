import type { DuelChallengeStatus } from "../../../protocol/services/duels";
import type { MatchmakingAssignmentStatus } from "../../../protocol/services/matchmaking";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { existsCheckTimeoutMs } from "../../api/routing/checkGameExists";
import { resolveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { getGameSessionSlot } from "../../api/routing/gameSessionPins";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import {
  runtimeActiveDeploymentSlot,
  runtimeDeploymentSlot,
  toDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import type { JoinLobbyDetail, JoinSource } from "../../session/JoinLobbyDetail";

/**
 * The services create the match of a duel or a ranked search. The page then asks for it until a
 * game server has it. Times are in milliseconds.
 */
export const joinPollSettings = {
  existsCheckTimeoutMs,
  joinPollIntervalMs: 1000,
  joinPollDeadlineMs: 180_000,
  /** This and the following values are numbers of attempts. */
  joinPollLogEvery: 10,
  joinPollChallengeSyncEvery: 5,
  joinPollMissesBeforeAlternate: 8,
} as const;

/** The running polls by game id: at most one for each game. */
export const activeJoinPolls = new Map<string, Promise<void>>();
export const joinPollControllers = new Map<string, AbortController>();

/** The poll stops at its next step. A new poll for the same game may start at once. */
export function cancelGameJoinPoll(gameID: string): void {
  joinPollControllers.get(gameID)?.abort();
  joinPollControllers.delete(gameID);
  activeJoinPolls.delete(gameID);
}

/** The slots that may have the game, the most likely one first. Null is the site's default slot. */
export function joinSlotCandidates(
  gameID: string,
  slot: string | null | undefined,
  alternate = false,
): (DeploymentSlot | null)[] {
  const known = toDeploymentSlot(slot);
  if (known && !alternate) return [known];
  const slots = new Set([
    known,
    getGameSessionSlot(gameID),
    resolveDeploymentSlot(),
    runtimeActiveDeploymentSlot(),
    runtimeDeploymentSlot(),
    ...(alternate || !slot ? (["blue", "green"] as const) : []),
  ]);
  slots.delete(null);
  return slots.size > 0 ? [...slots] : [null];
}

const terminalChallengeStatuses: readonly string[] = [
  "aborted",
  "expired",
  "declined",
  "forfeited",
  "completed",
] satisfies DuelChallengeStatus[];

export function isTerminalChallengeStatus(status: string): boolean {
  return terminalChallengeStatuses.includes(status);
}

const failedAssignmentStatuses: readonly string[] = [
  "aborted",
  "expired",
  "cancelled",
  "failed",
] satisfies MatchmakingAssignmentStatus["status"][];

export function isFailedAssignmentStatus(status: string): boolean {
  return failedAssignmentStatuses.includes(status);
}

export function dispatchJoinForPolledGame(
  gameID: string,
  source: JoinSource,
  { joinAttemptToken }: { joinAttemptToken?: number } = {},
): void {
  // Duels and ranked searches have checked the tutorial before they began.
  const tutorialGatePassed = source === "matchmaking" || source === "challenge-duel";
  dispatchDocumentEvent("join-lobby", {
    gameID,
    source,
    joinAttemptToken,
    tutorialGatePassed,
  } satisfies JoinLobbyDetail);
}

/** Details of a poll that has found no game. */
export interface JoinPollFailure {
  source: JoinSource;
  gameId: string;
  challengeId?: string;
  assignmentId?: string;
  slot: DeploymentSlot | null;
  /** "timeout", or a reason or status from the services. */
  reason: string;
}

declare global {
  interface DocumentEventMap {
    "duel-join-timeout": CustomEvent<JoinPollFailure>;
    "duel-join-aborted": CustomEvent<Partial<JoinPollFailure>>;
    /** Like "duel-join-timeout", but only for the match of a challenge. */
    "duel-challenge-join-timeout": CustomEvent<JoinPollFailure>;
    /** Other code sends this event as well, with fewer details. */
    "duel-challenge-aborted": CustomEvent<Partial<JoinPollFailure>>;
  }
}

export function dispatchDuelJoinTimeout(failure: JoinPollFailure): void {
  dispatchDocumentEvent("duel-join-timeout", failure);
  if (failure.challengeId) dispatchDocumentEvent("duel-challenge-join-timeout", failure);
}

export function dispatchDuelJoinAborted(failure: JoinPollFailure): void {
  dispatchDocumentEvent("duel-join-aborted", failure);
  if (failure.challengeId) dispatchDocumentEvent("duel-challenge-aborted", failure);
}
