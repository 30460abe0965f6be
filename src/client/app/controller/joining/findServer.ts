/*
 * Settles which server slot a join will use before the match is prepared. Joins without an attempt
 * and rejoins by the page pass straight through. For a public lobby, the view opens first, then
 * the slot is looked up and the outcome reported; other matches are pinned to the active slot. An
 * aborted join ends with an exception, not with `false`.
 */
import type { PublicLobbyInfo } from "../../../../protocol/connection/lobby";
import { getActiveDeploymentSlot } from "../../../api/routing/deploymentSlot";
import { getGameSessionSlot, pinGameSessionSlot } from "../../../api/routing/gameSessionPins";
import { resolveJoinSlot } from "../../../api/routing/resolveJoinSlot";
import { showMessage } from "../../../foundation/page/showMessage";
import { translate } from "../../../foundation/text/translate";
import { type JoinAttempt, joinAttemptTracker } from "../../../session/joining/joinAttemptTracker";
import { reportJoinFunnel } from "../../../session/joining/joinFunnel";
import { closeJoinView, openJoinView } from "../lobbyPages";
import type { Join } from "./JoinAdmission";

/** False when the lobby cannot be joined. The player has then seen a message. */
export async function findServer({ detail, attempt, signal }: Join): Promise<boolean> {
  const { gameID, source, publicLobbyInfo, isDesyncResync, isPinnedRecovery } = detail;
  if (!attempt || isDesyncResync || isPinnedRecovery) return true;
  if (source === "public") return findPublicLobby(attempt, signal, publicLobbyInfo);
  const slot = await getActiveDeploymentSlot(signal);
  signal.throwIfAborted();
  // An existing pin wins, so a game already tied to a slot does not move when another slot has
  // become active.
  if (slot && !getGameSessionSlot(gameID)) pinGameSessionSlot(gameID, slot, false);
  return true;
}

async function findPublicLobby(
  { id, gameID, joinAttemptId }: JoinAttempt,
  signal: AbortSignal,
  publicLobbyInfo: PublicLobbyInfo | undefined,
): Promise<boolean> {
  await openJoinView(gameID, publicLobbyInfo, signal);
  const found = await resolveJoinSlot(gameID, signal);
  // Without this check, a join aborted during the lookup would go on to report its outcome and
  // could close the view of a newer one.
  signal.throwIfAborted();
  reportJoinFunnel("preflight", {
    joinAttemptId,
    source: "public",
    outcome: found.ok ? "ok" : found.reason,
    slot: found.ok ? found.slot : undefined,
  });
  if (found.ok) {
    joinAttemptTracker.setState(id, "connecting");
    return true;
  }
  joinAttemptTracker.fail(id, found.reason);
  closeJoinView();
  const isUnreachable = found.reason === "routing_unavailable";
  const text = isUnreachable ? "error_modal.connection_error" : "public_lobby.unavailable";
  showMessage(translate(text), "yellow", 5000);
  return false;
}
