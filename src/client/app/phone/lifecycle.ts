import { isAppMode } from "../../foundation/page/runtimeConfig";
import { soundManager } from "../../hud/audio/SoundManager";
import { recoverOnForeground } from "../../session/recovery/connectivity";

/** Returns whether the handler has reacted to the press. */
type BackButtonHandler = () => boolean;

let backButtonHandler: BackButtonHandler | null = null;
let isRecovering = false;

/** Replaces the handler that was set before. */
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

/** The match must go on when the phone's sound fails. */
function ignoreFailure(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.warn("[AppPlatform] audio failed:", error);
  }
}

/** Called when the app is on screen again. Only one recovery runs at a time. */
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

/** Empty by default. A build of the phone app may add code here that runs at its start. */
export function runAppLifecycleHook(): void {}
