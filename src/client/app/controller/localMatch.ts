import { replaceAddress } from "../../api/routing/pageAddress";
import { tabStore } from "../../foundation/storage";

const key = "quellmark.localMatch";

export function rememberLocalMatch(gameID: string): void {
  tabStore.set(key, gameID);
}

/** For a match on a server or a replay, which both survive a reload. */
export function forgetLocalMatch(): void {
  tabStore.remove(key);
}

/**
 * A match on this device is lost when its page closes. This replaces its address by that of the
 * home screen, also when the player returns to it by Back. Addresses of replays stay.
 */
export function leaveLostMatch(): void {
  const gameID = tabStore.get(key);
  const isReplay = new URLSearchParams(location.search).has("replay");
  if (gameID && !isReplay && location.pathname.endsWith(`/game/${gameID}`)) replaceAddress("/");
}
