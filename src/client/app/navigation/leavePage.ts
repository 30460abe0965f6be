import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isInGame } from "../../foundation/page/whereabouts";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { leaveForHome } from "../../session/joining/leaveLobby";
import { isTutorialMode } from "../../session/match/tutorialMode";
import { closeSidebarMenu, isSidebarMenuOpen } from "./drawer";
import { installPages } from "./installPages";
import { isPlayPageHidden, type RoutedPage, shownPage } from "./RoutedPage";

/** A click beside the page closes it. */
export function installBackgroundClose(): void {
  let pressed: EventTarget | null = null;
  document.addEventListener("pointerdown", ({ target }) => {
    pressed = target;
  });
  document.addEventListener("click", ({ target }) => {
    // Text that is selected beyond the edge of the page ends in a click out here, too.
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

/** The back button of the phone. False when there is nothing to go back from. */
export function goBackOnPage(): boolean {
  if (isSidebarMenuOpen()) {
    closeSidebarMenu();
    return true;
  }
  // A match hides the page from which it was joined.
  if (isInGame()) {
    if (!confirm(translate("help_modal.exit_confirmation"))) return true;
    // The phone's own button ends every match without a new page.
    if (isTutorialMode() && !isAppMode()) leaveForHome();
    else dispatchDocumentEvent("leave-lobby");
    return true;
  }
  const page = isPlayPageHidden() ? shownPage() : null;
  if (!page) return false;
  if (isInstallPage(page) || page.confirmBeforeClose?.() === false) return true;
  if (page.leaveLobby) page.leaveLobby();
  else if (page.close) page.close();
  // The code of the page has not come yet.
  else showPage("page-play");
  return true;
}

/** Only the way on leads away from there. */
function isInstallPage(page: RoutedPage): boolean {
  return installPages.includes(page.id);
}
