import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showPage } from "../../foundation/showPage";
import { isPlayPageHidden, shownPage } from "../navigation/RoutedPage";
import { pages, pageTags } from "../pages";

const modeSelector = () => findElement("game-mode-selector");

/** During a match, the player does not see the public lobbies. */
export function stopLobbyFeed(): void {
  modeSelector()?.stop();
}

/** Updates the lobbies and the coins when the player is back on the home screen. */
export function refreshHome(): void {
  modeSelector()?.resyncPublicLobbies();
  modeSelector()?.refreshWallet();
}

/** Removes what the last match left on the page. */
export function clearLastMatch(): void {
  findElement("win-modal")?.hide();
  findElement("player-info-overlay")?.hide();
  for (const names of document.querySelectorAll(".map-name-layer-root")) names.remove();
}

/** Closes the open pages when a match begins. */
export function closePagesForMatch(): void {
  for (const tag of pageTags) {
    const page = pages[tag].closesForMatch && findElement(tag);
    if (!page || !("isModalOpen" in page) || !page.isModalOpen) continue;
    // Closing a lobby page must not leave the lobby.
    if ("closeWithoutLeaving" in page) page.closeWithoutLeaving();
    else page.close({ restorePlayPage: false });
  }
}

/**
 * Shows the home screen if the start of a match closed the page on screen, which the router does
 * not notice. Waits a microtask, since the caller may be changing pages right now.
 */
export function leaveClosedPage(): void {
  queueMicrotask(() => {
    const page = shownPage();
    if (isPlayPageHidden() && (!page || page.isModalOpen === false)) showPage("page-play");
  });
}

export function requestWalletRefresh(): void {
  dispatchDocumentEvent("wallet-refresh-requested");
}
