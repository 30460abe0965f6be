import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isAtHome, isInGame } from "../../foundation/page/playerStatus";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { isGameStartingModalShown } from "../../session/joining/gameStartingModal";
import { leaveForHome, leaveLobby } from "../../session/joining/leaveLobby";
import { isTutorialMode } from "../../session/match/tutorialMode";
import { closeSidebarMenu, isSidebarMenuOpen } from "./drawer";
import { installPages } from "./installPages";
import { isPlayPageHidden, type RoutedPage, shownPage } from "./RoutedPage";

/** Closes the page on screen when the player clicks beside it. */
export function installBackgroundClose(): void {
  let pressed: EventTarget | null = null;
  document.addEventListener("pointerdown", ({ target }) => {
    pressed = target;
  });
  document.addEventListener("click", ({ target }) => {
    // Selecting text beyond the edge of the page also ends in a click on the background.
    const isBackground = target instanceof Element && target.matches("main, .page-content");
    if (isBackground && target === pressed && isPlayPageHidden()) closeShownPage();
  });
}

function closeShownPage(): void {
  const page = shownPage();
  if (!page?.close) {
    if (page === null || !isInstallPage(page)) showPage("page-play");
  } else if (page.confirmBeforeClose?.() !== false) {
    page.leaveLobby?.();
    page.close();
  }
}

/** Whether the menu may replace the page on screen. Asks the host of a lobby, who would leave it. */
export function mayOpenPage(pageId: string): boolean {
  const page = shownPage();
  // A match closes the page from which it was joined, but doesn't hide it.
  if (!page?.isModalOpen || page.id === pageId) return true;
  return page.confirmBeforeClose?.() !== false;
}

/**
 * Closes the menu, the match or the page on screen, or cancels the tutorial while it loads. False
 * when only the home screen is open.
 */
export function goBackOnPage(): boolean {
  if (isSidebarMenuOpen()) {
    closeSidebarMenu();
    return true;
  }
  // Check this before the pages: a match covers the page from which it was joined.
  if (isInGame()) {
    if (!confirm(translate("help_modal.exit_confirmation"))) return true;
    // In the phone app, every match ends without a reload of the page.
    if (isTutorialMode() && !isAppMode()) leaveForHome();
    else dispatchDocumentEvent("leave-lobby");
    return true;
  }
  // Without a connection, the tutorial would load for minutes.
  if (isGameStartingModalShown() && (isAtHome() || isTutorialMode())) {
    leaveLobby();
    return true;
  }
  const page = isPlayPageHidden() ? shownPage() : null;
  if (!page) return false;
  if (isInstallPage(page) || page.confirmBeforeClose?.() === false) return true;
  if (page.leaveLobby) page.leaveLobby();
  else if (page.close) page.close();
  // The code of the page is not loaded yet.
  else showPage("page-play");
  return true;
}

/** Players cannot close an install page. */
function isInstallPage(page: RoutedPage): boolean {
  return installPages.includes(page.id);
}
