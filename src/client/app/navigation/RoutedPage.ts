import type { HostLobbyModal } from "../../lobby/private/HostLobbyModal";

/** A page has these members once its code is loaded. Only lobby pages have `leaveLobby`. */
export type RoutedPage = HTMLElement &
  Partial<
    Pick<HostLobbyModal, "isModalOpen" | "open" | "close" | "confirmBeforeClose" | "leaveLobby">
  >;

export function shownPage(): RoutedPage | null {
  return document.querySelector<RoutedPage>(".page-content:not(.hidden)");
}

export function isPlayPageHidden(): boolean {
  return document.getElementById("page-play")?.classList.contains("hidden") === true;
}
