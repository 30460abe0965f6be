import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { replaceAddress } from "../../api/routing/pageAddress";
import type { EventBus } from "../../foundation/EventBus";
import { showPage } from "../../foundation/showPage";
import { loadElement } from "../loadElements";

/** The page that leads into a lobby, and shows it until the match begins. */
interface JoinView extends HTMLElement {
  isModalOpen?: boolean;
  open(lobbyId?: string, publicLobbyInfo?: PublicLobbyInfo): void;
  closeAndLeave?(): void;
  close?(): void;
  getPendingPublicJoin?(): { gameID: string; publicLobbyInfo: PublicLobbyInfo } | null;
}

interface HostPage extends HTMLElement {
  open(): void;
}

export const joinView = () => document.querySelector<JoinView>("join-lobby-modal");

/** Lobby news reach these pages over the bus of the matches. */
export function connectLobbyPages(eventBus: EventBus): void {
  for (const tag of ["join-lobby-modal", "host-lobby-modal"]) {
    const page = document.querySelector(tag);
    // Before whoever has loaded the page can open it.
    void customElements.whenDefined(tag).then(() => page && Object.assign(page, { eventBus }));
  }
}

export async function openJoinView(
  gameID: string,
  publicLobbyInfo?: PublicLobbyInfo,
  signal?: AbortSignal,
): Promise<void> {
  await loadElement("join-lobby-modal");
  signal?.throwIfAborted();
  joinView()?.open(gameID, publicLobbyInfo);
}

export async function openHostPage(): Promise<void> {
  await loadElement("host-lobby-modal");
  document.querySelector<HostPage>("host-lobby-modal")?.open();
}

/** Gives up the lobby that is on screen, if any, and goes home. */
export function closeJoinView(): void {
  const view = joinView();
  if (view?.closeAndLeave) {
    view.closeAndLeave();
  } else {
    replaceAddress("/");
    showPage("page-play");
  }
}
