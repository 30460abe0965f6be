import { findGuestUsernameInput, findUsernameInput } from "../../account/name/guestName";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { showPage } from "../../foundation/showPage";
import { ensureOnlineForMultiplayer } from "../../session/device/appNetworkState";
import { companions } from "../../session/joining/companions";

declare global {
  interface DocumentEventMap {
    "open-matchmaking": Event;
  }
}

// Each tells the player the first thing that keeps them out.

/** Whether the player has a name that matches take. */
export function hasUsableName(): boolean {
  const input = findGuestUsernameInput() ?? findUsernameInput();
  if (!input || input.isValid()) return true;
  showMessage(input.validationError, "red", 3000);
  return false;
}

export function openSinglePlayer(): void {
  if (hasUsableName()) showPage("page-single-player");
}

/** The page of those who make a lobby, or of those who look for one. */
export async function openPrivateLobby(pageId: string): Promise<void> {
  if (!ensureOnlineForMultiplayer() || !hasUsableName()) return;
  if (await companions.tutorial.ensureTutorialBeforeMultiplayer({})) showPage(pageId);
}

export async function openDuel(): Promise<void> {
  if (!(await companions.tutorial.ensureTutorialBeforeMultiplayer({}))) return;
  const check = await companions.ranked.rankedMatchmakingPrecheck(hasUsableName);
  if (check.ok) dispatchDocumentEvent("open-matchmaking");
}
