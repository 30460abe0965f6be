/*
 * Requests the record of a finished match and sorts the reply into a result that the caller can
 * turn into a message. The status code is checked first, then the shape of the record, then the
 * build that played it. Exceptions are not caught here, so an aborted request reaches the caller
 * as a rejection.
 */
import { type GameRecord, GameRecordSchema } from "../../../protocol/match/gameRecordSchema";
import { apiFetch } from "../../api/http/apiFetch";

export type ArchivedGameCheckResult = "success" | "not_found" | "version_mismatch" | "error";

export type ArchivedGame =
  | { result: "success"; gameRecord: GameRecord }
  | { result: Exclude<ArchivedGameCheckResult, "success"> };

/** Loads a finished match for a replay, which only works in the build that played the match. */
export async function findArchivedGame(
  lobbyId: string,
  signal: AbortSignal,
): Promise<ArchivedGame> {
  const response = await apiFetch(`/game/${lobbyId}`, {
    headers: { "Content-Type": "application/json" },
    signal,
  });
  if (response.status === 404) return { result: "not_found" };
  if (response.status !== 200) return { result: "error" };
  const reply = await response.json();
  // A record that does not fit the schema counts as one from another version, not as an error.
  const record = GameRecordSchema.safeParse(reply);
  if (!record.success) return { result: "version_mismatch" };
  // A build without a commit counts as "DEV" and takes a record of any commit, as long as it fits
  // the schema.
  const build = globalThis.GIT_COMMIT ?? "DEV";
  if (build !== "DEV" && record.data.gitCommit !== build) {
    console.warn(`Git commit hash mismatch for game ${lobbyId}`, reply.details);
    return { result: "version_mismatch" };
  }
  return { result: "success", gameRecord: record.data };
}
