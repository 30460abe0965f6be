/*
 * Connects the page's single overlay to the rest of the client. A change of the player's status
 * starts or stops it, and the exported functions pass reports on to it, so callers don't need the
 * instance.
 */
import { isMatchOn, onPlayerStatusChange } from "../../foundation/page/playerStatus";
import { GameConnectionOverlay } from "./GameConnectionOverlay";

/** The page's only overlay. Other files report to it with the functions below. */
export const gameConnectionOverlay = new GameConnectionOverlay();

// Registered when this module is first loaded. The first function picks the value to watch, and
// the second reads the current state with `isMatchOn`.
onPlayerStatusChange(
  ({ status }) => status,
  () => {
    if (isMatchOn()) gameConnectionOverlay.notifyGameStarted();
    // Also hides problems with the connection to a lobby that the player has left.
    else gameConnectionOverlay.notifyGameStopped();
  },
);

export function notifyWsOpen(socket: { inActiveGame: boolean }): void {
  gameConnectionOverlay.notifyWsOpen(socket);
}

export function notifyReconnecting(): void {
  gameConnectionOverlay.notifyReconnecting();
}

export function notifyResyncing(): void {
  gameConnectionOverlay.notifyResyncing();
}

export function notifyCatchUpStarted(): void {
  gameConnectionOverlay.notifyCatchUpStarted();
}

/**
 * With `true`, the overlay stays during a match until a later report says that the simulation has
 * caught up.
 */
export function notifyCatchUpFinished(stillCatchingUp: boolean): void {
  gameConnectionOverlay.notifyCatchUpFinished(stillCatchingUp);
}

export function notifyLiveTurnProcessed(stillCatchingUp: boolean): void {
  gameConnectionOverlay.notifyLiveTurnProcessed(stillCatchingUp);
}

/** Not called `notifyAppBackground`, because `activeGameSession.ts` exports that name. */
export function overlayAppBackground(): void {
  gameConnectionOverlay.notifyAppBackground();
}

export function overlayAppForeground(): void {
  gameConnectionOverlay.notifyAppForeground();
}

/**
 * During a match, this hides any phase except "fatal" without waiting for a turn.
 */
export function notifyHealthyForeground(): void {
  gameConnectionOverlay.notifyHealthyForeground();
}

/**
 * Repeating the same value has no effect, so it can be reported at every check.
 */
export function notifyServerSilence(isSilent: boolean): void {
  gameConnectionOverlay.notifyServerSilence(isSilent);
}

export function notifyGameTick(catchingUp: boolean): void {
  gameConnectionOverlay.notifyGameTick(catchingUp);
}

export function notifyConnectionFatal(): void {
  gameConnectionOverlay.notifyConnectionFatal();
}

export function shouldShowOverlay(): boolean {
  return gameConnectionOverlay.shouldShowOverlay();
}
