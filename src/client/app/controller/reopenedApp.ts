import { isPageReload } from "../../api/routing/gameSessionPins";
import { isMatchOn, onPlayerStatusChange } from "../../foundation/page/playerStatus";
import { isStandaloneDisplay } from "../navigation/installPages";

/** Held by each window in a match with other players. Browsers release it if a window crashes. */
const lockName = "quellmark.playing";

export function lockWhilePlaying(): void {
  let release = () => {};
  onPlayerStatusChange(
    ({ isAlone }) => isMatchOn() && !isAlone,
    (isPlaying) => {
      release();
      if (!isPlaying) return;
      const end = new Promise<void>((resolve) => (release = resolve));
      // `navigator.locks` is missing on pages without https.
      void navigator.locks?.request(lockName, { mode: "shared" }, () => end);
    },
  );
}

/** Whether the player has just opened the installed app, and plays in no other window. */
export async function isAppReopened(): Promise<boolean> {
  // Only the first page after the start of the app has no referrer.
  if (!isStandaloneDisplay() || document.referrer !== "" || isPageReload()) return false;
  const locks = await navigator.locks?.query();
  return !locks?.held?.some(({ name }) => name === lockName);
}
