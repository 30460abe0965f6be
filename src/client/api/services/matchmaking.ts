/*
 * Reads the status of a matchmaking assignment and cancels assignments, with expected refusals
 * turned into results of their own.
 */
import {
  type MatchmakingAssignmentStatus,
  MatchmakingAssignmentStatusSchema,
} from "../../../protocol/services/matchmaking";
import { jsonBody } from "../http/apiFetch";
import { authFetch, authPost } from "../session/authFetch";
import { ask, logFailure } from "./ask";

/** Throws only if the caller aborts the request. */
export async function fetchMatchmakingAssignmentStatus(
  id: string,
  signal?: AbortSignal,
): Promise<MatchmakingAssignmentStatus | "auth_failed" | false> {
  const answer = await ask(MatchmakingAssignmentStatusSchema, () =>
    authFetch(`${assignmentPath(id)}/status`, { signal }),
  );
  // `ask` turns an abort into a "network" failure. Throwing here, before the result is used, keeps
  // it from being logged and returned as false.
  signal?.throwIfAborted();
  if (answer.ok) return answer.record;
  if (answer.reason === "no_session") return "auth_failed";
  // A rejected session gets the same result as a missing one, without a log entry.
  if (answer.reason === "status" && [401, 403].includes(answer.response.status)) {
    return "auth_failed";
  }
  logFailure("fetchMatchmakingAssignmentStatus", answer);
  return false;
}

/** Also returns true if the assignment has already ended. */
export async function cancelMatchmakingAssignment(id: string, reason: string): Promise<boolean> {
  try {
    const response = await authPost(`${assignmentPath(id)}/cancel`, jsonBody({ reason }));
    // A 404 or 409 counts as success here, so repeating a cancel does no harm to the result.
    // Without a session the answer is false.
    return response !== null && (response.ok || [404, 409].includes(response.status));
  } catch (error) {
    console.warn("cancelMatchmakingAssignment failed", error);
    return false;
  }
}

function assignmentPath(id: string): string {
  return `/matchmaking/assignments/${encodeURIComponent(id)}`;
}
