import { replaceAddress } from "../../api/routing/pageAddress";
import { tabStore } from "../../foundation/storage";

const key = "quellmark.localMatch";

export function rememberLocalMatch(gameID: string): void {
  tabStore.set(key, gameID);
}

/** Another match runs, or the replay of the same one, which can be loaded anew. */
export function forgetLocalMatch(): void {
  tabStore.remove(key);
}

/**
 * A match on this device ends with its page. Whoever loads that anew, or comes back to it by the
 * browser's buttons, starts at home, unless the match was decided: then its address leads to the
 * replay.
 */
export function leaveLostMatch(): void {
  const gameID = tabStore.get(key);
  const isReplay = new URLSearchParams(location.search).has("replay");
  if (gameID && !isReplay && location.pathname.endsWith(`/game/${gameID}`)) replaceAddress("/");
}
