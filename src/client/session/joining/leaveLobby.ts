import { unpinAllGameSessions } from "../../api/routing/gameSessionPins";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hideGameStartingModal } from "./gameStartingModal";

/** The way back to the lobbies when a join fails for good. */
export function leaveLobby(gameID?: string): void {
  hideGameStartingModal();
  dispatchDocumentEvent("leave-lobby", gameID ? { lobby: gameID } : undefined);
}

let isGoingHome = false;

/** Whether the player has decided to go, and the page is about to follow. */
export function isLeavingForHome(): boolean {
  return isGoingHome;
}

/** Out of the match for good: neither a reload nor the back button leads into it again. */
export function leaveForHome(): void {
  unpinAllGameSessions();
  isGoingHome = true;
  location.replace("/");
}
