import { tabStore } from "../../foundation/storage";

const key = "quellmark.lastLobby";

/** From the join on: a phone may end a page without telling it. */
export function rememberLobby(gameID: string): void {
  tabStore.set(key, gameID);
}

/** The lobby that this tab was in, unless the player has left it. */
export function lastLobby(): string | null {
  return tabStore.get(key);
}

export function forgetLastLobby(): void {
  tabStore.remove(key);
}
