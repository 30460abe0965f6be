import type { CloseOptions } from "../../kit/modal/BaseModal";

/** What the router can do with a page, as far as the page offers it. */
export interface RoutedPage extends HTMLElement {
  open?(options?: object): void;
  close?(options?: CloseOptions): void;
  /** False keeps the page open. */
  confirmBeforeClose?(): boolean;
  /** Gives up the lobby that the page shows, and leaves the page open. */
  leaveLobby?(): void;
  closeAndLeave?(): void;
}

export function shownPage(): RoutedPage | null {
  return document.querySelector<RoutedPage>(".page-content:not(.hidden)");
}

export function isPlayPageHidden(): boolean {
  return document.getElementById("page-play")?.classList.contains("hidden") === true;
}
