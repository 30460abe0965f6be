import { resolveJoinSlot } from "../../api/routing/resolveJoinSlot";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import type { TextKey } from "../../foundation/text/textKeys";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { findArchivedGame } from "./findArchivedGame";
import { forgetLastLobby } from "./lastLobby";

const archiveMessages = {
  not_found: "private_lobby.not_found",
  version_mismatch: "private_lobby.version_mismatch",
  error: "private_lobby.error",
} as const;

/**
 * Finds an open lobby, or a finished match to replay. If there is neither, returns the key of a
 * message for the player.
 */
export async function findLobby(
  gameID: string,
  signal: AbortSignal,
): Promise<JoinLobbyDetail | TextKey> {
  const found = await resolveJoinSlot(gameID, signal, { allowAlternateAfterMisses: true });
  signal.throwIfAborted();
  if (found.ok) return { gameID, source: "private" };
  if (found.reason !== "game_missing") return "error_modal.connection_error";
  // Otherwise, each reload would look for this lobby again.
  forgetLastLobby();
  if (isSelfHostFeatureOff("archivedReplays")) return "self_host_ui.archived_replay_unavailable";
  const archived = await findArchivedGame(gameID, signal);
  signal.throwIfAborted();
  if (archived.result !== "success") return archiveMessages[archived.result];
  return { gameID, gameRecord: archived.gameRecord, source: "private" };
}
