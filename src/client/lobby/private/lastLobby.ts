import { tabStore } from "../../foundation/storage";

const key = "quellmark.lastLobby";

/** Call this at each join, since phones may close a page without any event. */
export function rememberLobby(gameID: string): void {
  tabStore.set(key, gameID);
}

/** The lobby that this tab has joined last. Null after the player has left it. */
export function lastLobby(): string | null {
  return tabStore.get(key);
}

export function forgetLastLobby(): void {
  tabStore.remove(key);
}
