import { isAppMode } from "../../foundation/page/runtimeConfig";
import { platformInfo } from "../../foundation/platform/platformInfo";
import { isLeavingForHome } from "../joining/leaveLobby";

/** The browser asks the player before it closes the page, as long as `wouldLose` returns true. */
export function askBeforeUnload(wouldLose: () => boolean, signal: AbortSignal): void {
  // Apps don't show the question. Their windows would simply stay open.
  if (isAppMode() || platformInfo.isElectron) return;
  const ask = (event: BeforeUnloadEvent) => {
    if (isLeavingForHome() || !wouldLose()) return;
    event.preventDefault();
    // Chrome before version 119 ignores `preventDefault`.
    event.returnValue = true;
  };
  window.addEventListener("beforeunload", ask, { signal });
}
