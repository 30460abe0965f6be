import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showPage } from "../../foundation/showPage";
import { isPlayPageHidden, shownPage } from "../navigation/RoutedPage";
import { pages, pageTags } from "../pages";

const modeSelector = () => findElement("game-mode-selector");

/** A match has no eye for lobbies. */
export function stopLobbyFeed(): void {
  modeSelector()?.stop();
}

/** The player looks at the lobbies again, and may have other coins than before. */
export function refreshHome(): void {
  modeSelector()?.resyncPublicLobbies();
  modeSelector()?.refreshWallet();
}

/** What an earlier match has left on the page. */
export function clearLastMatch(): void {
  findElement("win-modal")?.hide();
  findElement("player-info-overlay")?.hide();
  for (const names of document.querySelectorAll(".map-name-layer-root")) names.remove();
}

/** Closes whatever the player had open when the match came. */
export function closePagesForMatch(): void {
  for (const tag of pageTags) {
    const page = pages[tag].closesForMatch && findElement(tag);
    if (!page || !("isModalOpen" in page) || !page.isModalOpen) continue;
    // The player keeps the place in the lobby.
    if ("closeWithoutLeaving" in page) page.closeWithoutLeaving();
    else page.close({ restorePlayPage: false });
  }
}

/**
 * A match closes the page that it was joined from, and the router knows nothing of it. Whoever
 * calls may be in the middle of a change of pages, so this waits for its end.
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
