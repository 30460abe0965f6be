import { withoutSlot } from "../../api/routing/pageAddress";
import { isAtHome, isInGame } from "../../foundation/page/playerStatus";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { isLeavingForHome } from "../../session/joining/leaveLobby";
import { isSidebarMenuOpen } from "./drawer";
import { installPages } from "./installPages";
import { goBackOnPage } from "./leavePage";
import { isPlayPageHidden } from "./RoutedPage";

/** The state of a history entry that was added for a page, menu or tutorial. Back closes it. */
interface PageEntry {
  /** The address of the entry before this one. */
  addressBehind?: string;
}

const currentEntry = (): PageEntry => history.state ?? {};
let lastEntry = currentEntry();
let isRemovingEntry = false;

/** False on a page that was just opened by a link. There, Back must return to the linking site. */
const hasPlayerActed = () => navigator.userActivation?.hasBeenActive === true;

/** Lets the browser's back button close the page, menu or tutorial instead of leaving the site. */
export function rememberPage(pageId: string): void {
  if (isAppMode() || crazyGames.isOnCrazyGames() || installPages.includes(pageId)) return;
  if (pageId === "page-play" || currentEntry().addressBehind || !hasPlayerActed()) return;
  lastEntry = { addressBehind: location.href };
  history.pushState(lastEntry, "", location.href);
}

/**
 * Handles each opening and closing of the menu. When the menu closes, its history entry is removed,
 * unless the player has opened a page from the menu: that page takes over the entry.
 */
export function rememberMenu(): void {
  if (isSidebarMenuOpen()) {
    rememberPage("sidebar-menu");
    return;
  }
  // The click that closed the menu may still open a page.
  setTimeout(() => {
    if (isPlayPageHidden() || currentEntry().addressBehind !== location.href) return;
    isRemovingEntry = true;
    history.back();
  });
}

/** Handles each `popstate` outside of a match. False when the caller must open the new address. */
export async function followPageHistory(): Promise<boolean> {
  const { addressBehind } = lastEntry;
  lastEntry = currentEntry();
  if (isRemovingEntry) {
    isRemovingEntry = false;
    return true;
  }
  // The player went forward to a closed page, or the page refused to close.
  if (lastEntry.addressBehind) return isPlayPageHidden() || !isPageMissing();
  if (addressBehind !== location.href) return false;
  const hasClosedPage = goBackOnPage();
  // Leaving a lobby closes its page a microtask later.
  await Promise.resolve();
  // The browser is already loading the home screen.
  if (isLeavingForHome()) return true;
  // The player stays on the page or in the tutorial.
  if (isPlayPageHidden() || isInGame()) {
    history.forward();
    return true;
  }
  if (isPageMissing()) return false;
  // The page was closed by its own button before, so this Back had no visible effect yet.
  if (!hasClosedPage) history.back();
  return true;
}

/**
 * Whether the home screen is shown at the address of a lobby or a profile. False while a player
 * waits for a duel, which happens on the home screen.
 */
function isPageMissing(): boolean {
  const isHomeAddress = withoutSlot(location.pathname) === "/" && location.hash === "";
  return !isHomeAddress && isAtHome();
}
