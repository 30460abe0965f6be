import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showPage } from "../../foundation/showPage";
import type { CloseOptions } from "../../kit/modal/BaseModal";
import { isPlayPageHidden, shownPage } from "../navigation/RoutedPage";

/** The cards of the home screen. */
interface GameModeSelector extends Element {
  stop?(): void;
  resyncPublicLobbies?(): void;
  refreshWallet?(): void;
}

const modeSelector = () => document.querySelector<GameModeSelector>("game-mode-selector");

/** A match has no eye for lobbies. */
export function stopLobbyFeed(): void {
  modeSelector()?.stop?.();
}

/** The player looks at the lobbies again, and may have other coins than before. */
export function refreshHome(): void {
  modeSelector()?.resyncPublicLobbies?.();
  modeSelector()?.refreshWallet?.();
}

interface Hideable extends Element {
  hide?(): void;
}

/** What an earlier match has left on the page. */
export function clearLastMatch(): void {
  for (const tag of ["win-modal", "player-info-overlay"]) {
    document.querySelector<Hideable>(tag)?.hide?.();
  }
  for (const names of document.querySelectorAll(".map-name-layer-root")) names.remove();
}

interface ClosablePage extends Element {
  isModalOpen?: boolean;
  close?(options?: CloseOptions): void;
  /** For pages that hold the player's place in a lobby. */
  closeWithoutLeaving?(): void;
}

const pagesBeforeMatch = [
  "join-lobby-modal",
  "host-lobby-modal",
  "single-player-modal",
  "help-modal",
  "user-setting",
  "troubleshooting-modal",
  "territory-patterns-modal",
  "language-modal",
  "news-modal",
  "credits-modal",
  "game-info-modal",
  "flag-input-modal",
  "token-login",
  "matchmaking-modal",
  "duel-challenge-start-modal",
  "account-modal",
];

/** Closes whatever the player had open when the match came. */
export function closePagesForMatch(): void {
  for (const tag of pagesBeforeMatch) {
    const page = document.querySelector<ClosablePage>(tag);
    if (!page?.isModalOpen) continue;
    if (page.closeWithoutLeaving) page.closeWithoutLeaving();
    else page.close?.({ restorePlayPage: false });
  }
}

/**
 * A match closes the page that it was joined from, and the router knows nothing of it. Whoever
 * calls may be in the middle of a change of pages, so this waits for its end.
 */
export function leaveClosedPage(): void {
  queueMicrotask(() => {
    const page: ClosablePage | null = shownPage();
    if (isPlayPageHidden() && (!page || page.isModalOpen === false)) showPage("page-play");
  });
}

export function requestWalletRefresh(): void {
  dispatchDocumentEvent("wallet-refresh-requested");
}
