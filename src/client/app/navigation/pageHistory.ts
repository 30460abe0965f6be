import { isAppMode } from "../../foundation/page/runtimeConfig";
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
  // Forward to a page that was closed, or that refuses to be. A closed lobby has an address.
  if (lastEntry.addressBehind) {
    return isPlayPageHidden() || lastEntry.addressBehind === location.href;
  }
  if (addressBehind !== location.href) return false;
  if (!goBackOnPage()) {
    // The page was closed by its own button, and the player means the one before.
    history.back();
    return true;
  }
  // A lobby closes its page once it has been left.
  await Promise.resolve();
  if (isPlayPageHidden() && !isLeavingForHome()) history.forward();
  return true;
}
