import { unpinAllGameSessions } from "../../api/routing/gameSessionPins";
import { reloadPage } from "../../api/routing/pageAddress";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isTutorialMode } from "../match/tutorialMode";
import { hideGameStartingModal } from "./gameStartingModal";

/** Sends the player back to the lobbies after a failed join. */
export function leaveLobby(gameID?: string): void {
  hideGameStartingModal();
  dispatchDocumentEvent("leave-lobby", gameID ? { lobby: gameID } : undefined);
}

let isGoingHome = false;

/** Whether the player has left the match, and the page is about to change. */
export function isLeavingForHome(): boolean {
  return isGoingHome;
}

/** Leaves the match permanently: neither a reload nor the back button returns to it. */
export function leaveForHome(): void {
  isGoingHome = true;
  if (isTutorialMode()) {
    // The page still has the address that the player opened, for example a friend's invitation.
    reloadPage();
    return;
  }
  unpinAllGameSessions();
  location.replace("/");
}
