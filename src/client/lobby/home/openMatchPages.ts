import { findGuestUsernameInput, findUsernameInput } from "../../account/name/guestName";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { ensureOnlineForMultiplayer } from "../../session/device/appNetworkState";
import { joinHooks } from "../../session/joining/joinHooks";

declare global {
  interface DocumentEventMap {
    "open-matchmaking": Event;
  }
}

// Each function shows a message if the player cannot start a match now.

/** Whether the player's name is valid in matches. */
export function hasUsableName(): boolean {
  const input = findGuestUsernameInput() ?? findUsernameInput();
  if (!input || input.isValid()) return true;
  showMessage(input.validationError, "red", 3000);
  return false;
}

export function openSinglePlayer(): void {
  if (hasUsableName()) showPage("page-single-player");
}

/** `pageId` names the page to create a lobby or the page to join one. */
export async function openPrivateLobby(pageId: string): Promise<void> {
  if (!ensureOnlineForMultiplayer() || !hasUsableName()) return;
  if (await joinHooks.tutorial.ensureTutorialBeforeMultiplayer({})) showPage(pageId);
}

export async function openDuel(): Promise<void> {
  if (!(await joinHooks.tutorial.ensureTutorialBeforeMultiplayer({}))) return;
  const check = await joinHooks.ranked.rankedMatchmakingPrecheck(hasUsableName);
  if (check.ok) dispatchDocumentEvent("open-matchmaking");
}
