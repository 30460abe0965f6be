import { isPageReload } from "../../api/routing/gameSessionPins";
import { followPlayer, isMatchOn } from "../../foundation/page/whereabouts";
import { isStandaloneDisplay } from "../navigation/installPages";

/** Every window that plays a match with others holds it. The browser frees it if a window crashes. */
const lockName = "quellmark.playing";

export function lockWhilePlaying(): void {
  let release = () => {};
  followPlayer(
    ({ isAlone }) => isMatchOn() && !isAlone,
    (isPlaying) => {
      release();
      if (!isPlaying) return;
      const end = new Promise<void>((resolve) => (release = resolve));
      // Browsers have no locks for pages without https.
      void navigator.locks?.request(lockName, { mode: "shared" }, () => end);
    },
  );
}

/** Whether the player has just opened the installed app, and plays in no other window. */
export async function isAppReopened(): Promise<boolean> {
  // Each later page of the app has the one before as its referrer.
  if (!isStandaloneDisplay() || document.referrer !== "" || isPageReload()) return false;
  const locks = await navigator.locks?.query();
  return !locks?.held?.some(({ name }) => name === lockName);
}
