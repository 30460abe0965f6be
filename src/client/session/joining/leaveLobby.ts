import { unpinAllGameSessions } from "../../api/routing/gameSessionPins";
import { startPageAnew } from "../../api/routing/pageAddress";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isTutorialMode } from "../match/tutorialMode";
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
  isGoingHome = true;
  if (isTutorialMode()) {
    // The address is still the one that the player came by, such as a friend's invitation.
    startPageAnew();
    return;
  }
  unpinAllGameSessions();
  location.replace("/");
}
