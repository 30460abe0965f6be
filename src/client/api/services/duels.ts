/*
 * Sends the player's duel actions to the service and reads back challenges, the inbox, the active
 * commitment and rematches. Nearly all calls go through `ask` or `askOrFalse`, which check the
 * response and turn failures into values. Where a screen has to tell failures apart, the HTTP
 * status and the service's error code are then translated into named results. Several actions also
 * clear the cached account data once they succeed, so that the next read fetches it again.
 */
import {
  type DuelActiveCommitment,
  DuelActiveCommitmentSchema,
  type DuelChallenge,
  DuelChallengeSchema,
  type DuelChallengeSync,
  DuelChallengeSyncSchema,
  type DuelInbox,
  DuelInboxSchema,
  type DuelRematchStatus,
  DuelRematchStatusSchema,
} from "../../../protocol/services/duels";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { jsonBody } from "../http/apiFetch";
import { readErrorCode } from "../http/serviceError";
import { clearUserMeCache } from "../session/accountCache";
import { authFetch, authPost } from "../session/authFetch";
import { ask, askOrFalse, type Failure, logFailure } from "./ask";

export async function createDuelChallenge(
  targetPublicId: string,
): Promise<DuelChallenge | "already_committed" | "duplicate" | "too_many" | false> {
  const answer = await ask(DuelChallengeSchema, () =>
    authPost("/duels/challenges", jsonBody({ targetPublicId })),
  );
  if (answer.ok) return announceCommitment(answer.record);
  logFailure("createDuelChallenge", answer);
  // Has to be handled before the conflict check, which gives null for a 429 and would turn it into
  // a plain false.
  if (answer.reason === "status" && answer.response.status === 429) return "too_many";
  const conflict = await conflictCode(answer);
  if (conflict === null) return false;
  // A 409 with any other code, or with no readable code, counts as "duplicate".
  return conflict === "already_committed" ? conflict : "duplicate";
}

export async function acceptDuelChallenge(
  id: string,
): Promise<DuelChallenge | "already_committed" | false> {
  const answer = await ask(DuelChallengeSchema, () => authPost(challengePath(id, "accept")));
  if (answer.ok) return announceCommitment(answer.record);
  logFailure("acceptDuelChallenge", answer);
  // Evaluates to false unless the code matches, so other conflicts look like any other failure to
  // the caller.
  return (await conflictCode(answer)) === "already_committed" && "already_committed";
}

/** Updates the screens that show the player's duels. */
function announceCommitment(challenge: DuelChallenge): DuelChallenge {
  // The cache is cleared before the event, so that a listener that asks for the account at once
  // doesn't get the old data.
  clearUserMeCache();
  dispatchDocumentEvent("duel-inbox-updated");
  return challenge;
}

/** The service's error code for a conflict. Null for any other failure. */
async function conflictCode(failure: Failure): Promise<string | null> {
  if (failure.reason !== "status" || failure.response.status !== 409) return null;
  // The empty string keeps a conflict without a readable code apart from null, which means no
  // conflict.
  return (await readErrorCode(failure.response)) ?? "";
}

/**
 * `code` names the failure, and `status` is 0 if there was no HTTP response to take it from.
 */
export type DuelReadyResult =
  { ok: true; view: DuelChallenge } | { ok: false; code: string; status: number };

/** Once both players are ready, each pays the stake and the match begins. */
export async function setDuelChallengeReady(id: string, ready: boolean): Promise<DuelReadyResult> {
  const answer = await ask(DuelChallengeSchema, () =>
    authPost(challengePath(id, "ready"), jsonBody({ ready })),
  );
  if (answer.ok) return { ok: true, view: answer.record };
  // The service reported success but the body didn't fit, so the change may have taken effect even
  // though the result is a failure.
  if (answer.reason === "invalid") return { ok: false, code: "parse_failed", status: 200 };
  // Covers a missing session as well as a failed request, since neither has a status.
  if (answer.reason !== "status") return { ok: false, code: "network", status: 0 };
  const { response } = answer;
  const { status } = response;
  if (status === 402) return { ok: false, code: "insufficient_funds", status };
  // Only these two statuses have a usual code. A 500, for example, finds undefined here and
  // becomes "request_failed" without its body being read.
  const usualCode = { 409: "invalid_state", 503: "no_worker" }[status];
  if (!usualCode) return { ok: false, code: "request_failed", status };
  // The service's own code wins. A 503 without one becomes "no_worker".
  return { ok: false, code: (await readErrorCode(response)) ?? usualCode, status };
}

export function declineDuelChallenge(id: string): Promise<DuelChallenge | false> {
  return endChallenge(id, "decline");
}

export function cancelDuelChallenge(id: string): Promise<DuelChallenge | false> {
  return endChallenge(id, "cancel");
}

export function abandonDuelChallenge(id: string): Promise<DuelChallenge | false> {
  return endChallenge(id, "abandon");
}

export function withdrawDuelChallenge(id: string): Promise<DuelChallenge | false> {
  return endChallenge(id, "withdraw");
}

/**
 * `action` is used for both the path and the log, so "decline" posts to the path ending in
 * "/decline" and is logged as "declineDuelChallenge".
 */
async function endChallenge(id: string, action: string): Promise<DuelChallenge | false> {
  const challenge = await askOrFalse(`${action}DuelChallenge`, DuelChallengeSchema, () =>
    authPost(challengePath(id, action)),
  );
  // Unlike `announceCommitment`, this sends no "duel-inbox-updated" event, so a caller that shows
  // the inbox has to refresh it by other means.
  if (challenge) clearUserMeCache();
  return challenge;
}

export function syncDuelChallenge(id: string): Promise<DuelChallengeSync | false> {
  return askOrFalse("syncDuelChallenge", DuelChallengeSyncSchema, () =>
    authPost(challengePath(id, "sync")),
  );
}

function challengePath(id: string, action: string): string {
  // Encoding keeps an id with a slash or question mark within its own path segment.
  return `/duels/challenges/${encodeURIComponent(id)}/${action}`;
}

export function fetchDuelInbox(): Promise<DuelInbox | false> {
  return askOrFalse("fetchDuelInbox", DuelInboxSchema, () => authFetch("/duels/challenges/inbox"));
}

export type DuelCommitmentResult =
  | { ok: true; data: DuelActiveCommitment }
  | { ok: false; reason: "no_auth" | "http" | "parse" | "network" };

/**
 * Has one entry for each reason in `Failure`. A new reason there needs an entry here, or the
 * lookup would give undefined.
 */
const commitmentReasons = {
  no_session: "no_auth",
  status: "http",
  invalid: "parse",
  network: "network",
} as const;

/** The duel that the player has to play or finish, if any. */
export async function fetchDuelActiveCommitment(): Promise<DuelCommitmentResult> {
  const answer = await ask(DuelActiveCommitmentSchema, () =>
    authFetch("/duels/challenges/active-commitment"),
  );
  if (answer.ok) return { ok: true, data: answer.record };
  // A missing session isn't logged, but the caller still learns of it as "no_auth".
  logFailure("fetchDuelActiveCommitment", answer);
  return { ok: false, reason: commitmentReasons[answer.reason] };
}

export function fetchRematchStatus(matchId: string): Promise<DuelRematchStatus | false> {
  return askOrFalse("fetchRematchStatus", DuelRematchStatusSchema, () =>
    authFetch(rematchPath(matchId)),
  );
}

export async function requestRematch(matchId: string): Promise<DuelRematchStatus | false> {
  const status = await askOrFalse("requestRematch", DuelRematchStatusSchema, () =>
    authPost("/duels/rematch", jsonBody({ matchId })),
  );
  if (status) clearUserMeCache();
  return status;
}

export async function cancelRematch(matchId: string): Promise<boolean> {
  try {
    // Uses the same path as the status request, and only the method differs. The body isn't read,
    // so there is no schema and no call to `ask`, and errors are caught here instead.
    const response = await authFetch(rematchPath(matchId), { method: "DELETE" });
    // The optional chaining also covers a null response, which means that there is no session.
    if (!response?.ok) return false;
    clearUserMeCache();
    return true;
  } catch (error) {
    console.warn("cancelRematch failed", error);
    return false;
  }
}

function rematchPath(matchId: string): string {
  return `/duels/rematch/${encodeURIComponent(matchId)}`;
}
