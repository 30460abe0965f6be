import type { ServerConfig } from "../../../protocol/site/serverConfig";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { getGameSessionSlot } from "./gameSessionPins";
import { buildGameUrl } from "./serviceUrls";

/** The parts of the page's address, as they were when something changed it. */
export type PageAddress = Pick<Location, "href" | "pathname" | "search" | "hash">;

export function currentAddress(): PageAddress {
  const { href, pathname, search, hash } = location;
  return { href, pathname, search, hash };
}

/** Takes an address or a path on this site. What the entry remembers stays. */
export function replaceAddress(url: string): void {
  try {
    // A path that begins with two slashes would be another host.
    history.replaceState(history.state, "", url.startsWith("/") ? location.origin + url : url);
  } catch (error) {
    // Browsers refuse a page that changes its address too often.
    console.warn("Failed to change the address:", error);
  }
}

/** For another player. After a mere reload, this tab would take up the match of another one. */
export function startPageAnew(): void {
  location.replace(location.pathname + location.search);
}

/** What the address bar shows of a game. Streamers keep its id to themselves. */
export function gameAddress(serverConfig: ServerConfig, gameID: string, query?: string): string {
  if (!new UserSettings().lobbyIdVisibility()) return "/streamer-mode";
  const url = buildGameUrl(serverConfig, gameID, query, getGameSessionSlot(gameID));
  const { pathname, search } = new URL(url);
  return pathname + search;
}

/** The site's router reads the slot from the path, and then drops it. */
export function withoutSlot(pathname: string): string {
  return pathname.replace(/^\/__slot\/\w+/, "");
}
