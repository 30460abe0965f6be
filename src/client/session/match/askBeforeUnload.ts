import { isAppMode } from "../../foundation/page/runtimeConfig";
import { platformInfo } from "../../foundation/platform/platformInfo";
import { isLeavingForHome } from "../joining/leaveLobby";

/** Has the browser ask before the page goes, for as long as the player would lose something by it. */
export function askBeforeUnload(wouldLose: () => boolean, signal: AbortSignal): void {
  // Apps have no such question: their windows would just not close.
  if (isAppMode() || platformInfo.isElectron) return;
  const ask = (event: BeforeUnloadEvent) => {
    if (isLeavingForHome() || !wouldLose()) return;
    event.preventDefault();
    // Chrome before version 119 looks only at this.
    event.returnValue = true;
  };
  window.addEventListener("beforeunload", ask, { signal });
}
