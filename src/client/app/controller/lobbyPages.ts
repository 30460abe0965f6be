import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { replaceAddress } from "../../api/routing/pageAddress";
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { showPage } from "../../foundation/showPage";
import { loadElement } from "../loadElements";

/** The page that joins a lobby and shows it until the match begins. */
export const joinView = () => findElement("join-lobby-modal");

/** Gives the lobby pages the event bus on which they receive updates of their lobby. */
export function connectLobbyPages(eventBus: EventBus): void {
  for (const tag of ["join-lobby-modal", "host-lobby-modal"] as const) {
    // This runs before the code that loaded the page can open it.
    void customElements.whenDefined(tag).then(() => {
      const page = findElement(tag);
      if (page) page.eventBus = eventBus;
    });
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

/** Leaves the lobby on screen, if any, and shows the home screen. */
export function closeJoinView(): void {
  const view = joinView();
  if (view) {
    view.closeAndLeave();
  } else {
    replaceAddress("/");
    showPage("page-play");
  }
}
