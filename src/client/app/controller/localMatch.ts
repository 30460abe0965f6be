import { replaceAddress } from "../../api/routing/pageAddress";
import { tabStore } from "../../foundation/storage";

const key = "quellmark.localMatch";

export function rememberLocalMatch(gameID: string): void {
  tabStore.set(key, gameID);
}

/** A match on this device ends with its page. Whoever loads that anew starts at home. */
export function leaveLostMatch(): void {
  const gameID = tabStore.get(key);
  if (gameID && location.pathname.endsWith(`/game/${gameID}`)) replaceAddress("/");
}
