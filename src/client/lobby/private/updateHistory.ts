import { replaceAddress } from "../../api/routing/pageAddress";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";

/** Changes the page's address, except in a portal's frame and in the phone app. */
export function updateHistory(url: string): void {
  if (crazyGames.isOnCrazyGames() || isAppMode()) return;
  const isHidden = url !== "/" && !new UserSettings().lobbyIdVisibility();
  replaceAddress(isHidden ? "/streamer-mode" : url);
}
