import { tabStore } from "../../foundation/storage";

const key = "quellmark.lastLobby";

/** From the join on: a phone may end a page without telling it. */
export function rememberLobby(gameID: string): void {
  tabStore.set(key, gameID);
}

/** The lobby that this tab was in, if nobody has asked since, or left it. */
export function takeLastLobby(): string | null {
  const gameID = tabStore.get(key);
  tabStore.remove(key);
  return gameID;
}
