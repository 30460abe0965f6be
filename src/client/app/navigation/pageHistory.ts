import { withoutSlot } from "../../api/routing/pageAddress";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isAtHome } from "../../foundation/page/whereabouts";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { isLeavingForHome } from "../../session/joining/leaveLobby";
import { installPages } from "./installPages";
import { goBackOnPage } from "./leavePage";
import { isPlayPageHidden } from "./RoutedPage";

/** The entry of the browser's history that belongs to an open page. Back leads to the address. */
interface PageEntry {
  addressBehind?: string;
}

const currentEntry = (): PageEntry => history.state ?? {};
let lastEntry = currentEntry();

/** Whoever has come in by a link goes back to where the link was. */
const hasPlayerActed = () => navigator.userActivation?.hasBeenActive === true;

/** Lets the browser's back button close the page instead of leaving the site. */
export function rememberPage(pageId: string): void {
  if (isAppMode() || crazyGames.isOnCrazyGames() || installPages.includes(pageId)) return;
  if (pageId === "page-play" || currentEntry().addressBehind || !hasPlayerActed()) return;
  lastEntry = { addressBehind: location.href };
  history.pushState(lastEntry, "", location.href);
}

/** For every `popstate` outside of a match. False when it leads to an address that is to be read. */
export async function followPageHistory(): Promise<boolean> {
  const { addressBehind } = lastEntry;
  lastEntry = currentEntry();
  // Forward to a page that was closed, or that refuses to be.
  if (lastEntry.addressBehind) return isPlayPageHidden() || !isPageMissing();
  if (addressBehind !== location.href) return false;
  const hasClosedPage = goBackOnPage();
  // A lobby closes its page once it has been left.
  await Promise.resolve();
  // A new page is on its way.
  if (isLeavingForHome()) return true;
  if (isPlayPageHidden()) {
    history.forward();
    return true;
  }
  if (isPageMissing()) return false;
  // The page was closed by its own button, and the player means the entry before.
  if (!hasClosedPage) history.back();
  return true;
}

/**
 * Whether the home screen stands where the address opens a lobby or a profile. A duel has an address
 * as well, but its player waits on the home screen.
 */
function isPageMissing(): boolean {
  const isHomeAddress = withoutSlot(location.pathname) === "/" && location.hash === "";
  return !isHomeAddress && isAtHome();
}
