import type { HostLobbyModal } from "../../lobby/private/HostLobbyModal";

/** Until its code has come a page offers nothing, and only those with a lobby can leave one. */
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
