import { unpinAllGameSessions } from "../../api/routing/gameSessionPins";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hideGameStartingModal } from "./gameStartingModal";

/** The way back to the lobbies when a join fails for good. */
export function leaveLobby(gameID?: string): void {
  hideGameStartingModal();
  dispatchDocumentEvent("leave-lobby", gameID ? { lobby: gameID } : undefined);
}

/** Out of the match for good: neither a reload nor the back button leads into it again. */
export function leaveForHome(): void {
  unpinAllGameSessions();
  location.replace("/");
}
