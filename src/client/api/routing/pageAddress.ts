import type { ServerConfig } from "../../../protocol/site/serverConfig";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { getGameSessionSlot } from "./gameSessionPins";
import { buildGameUrl } from "./serviceUrls";

/** A copy of the page's address. Unlike `location`, it doesn't change later. */
export type PageAddress = Pick<Location, "href" | "pathname" | "search" | "hash">;

export function currentAddress(): PageAddress {
  const { href, pathname, search, hash } = location;
  return { href, pathname, search, hash };
}

/** `url` may be a path on this site. The state of the history entry stays the same. */
export function replaceAddress(url: string): void {
  try {
    // Without the origin, a path that begins with two slashes would lead to another host.
    history.replaceState(history.state, "", url.startsWith("/") ? location.origin + url : url);
  } catch (error) {
    // Browsers throw if a page changes its address too often.
    console.warn("Failed to change the address:", error);
  }
}

/** Loads the page for a new player. `location.reload()` would resume the last player's match. */
export function reloadPage(): void {
  location.replace(location.pathname + location.search);
}

/** The path that the address bar shows during a game. Streamers can hide the game's id. */
export function gameAddress(serverConfig: ServerConfig, gameID: string, query?: string): string {
  if (!new UserSettings().lobbyIdVisibility()) return "/streamer-mode";
  const url = buildGameUrl(serverConfig, gameID, query, getGameSessionSlot(gameID));
  const { pathname, search } = new URL(url);
  return pathname + search;
}

/** Removes the deployment slot, which is only for the site's router. */
export function withoutSlot(pathname: string): string {
  return pathname.replace(/^\/__slot\/\w+/, "");
}
