import { replaceAddress } from "../../api/routing/pageAddress";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";

/** Shows where the player is, unless the address belongs to a portal, or nobody sees it. */
export function updateHistory(url: string): void {
  if (crazyGames.isOnCrazyGames() || isAppMode()) return;
  const isHidden = url !== "/" && !new UserSettings().lobbyIdVisibility();
  replaceAddress(isHidden ? "/streamer-mode" : url);
}
