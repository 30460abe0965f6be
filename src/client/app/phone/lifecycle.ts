import { isAppMode } from "../../foundation/page/runtimeConfig";
import { soundManager } from "../../hud/audio/SoundManager";
import { recoverOnForeground } from "../../session/recovery/connectivity";

/** True when the press has had its effect. */
type BackButtonHandler = () => boolean;

let backButtonHandler: BackButtonHandler | null = null;
let isRecovering = false;

/** There is one; the next replaces it. */
export function setBackButtonHandler(handler: BackButtonHandler): void {
  backButtonHandler = handler;
}

export function handleBackButton(): boolean {
  return backButtonHandler?.() ?? false;
}

export function suspendAppAudio(): void {
  ignoreFailure(() => soundManager.suspendForBackground());
}

export function resumeAppAudio(): void {
  ignoreFailure(() => soundManager.resumeFromBackground());
}

/** A phone without sound still plays. */
function ignoreFailure(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.warn("[AppPlatform] audio failed:", error);
  }
}

/** The app is on screen again. What it has missed is caught up with once, however often this comes. */
export function handleAppForeground(): void {
  resumeAppAudio();
  if (!isAppMode() || isRecovering) return;
  isRecovering = true;
  recoverOnForeground()
    .catch((error) => console.warn("[AppPlatform] recovery failed:", error))
    .finally(() => {
      isRecovering = false;
    });
}

/** For what a build of the app has to do when the page starts, and once it listens: so far, nothing. */
export function runAppLifecycleHook(): void {}
