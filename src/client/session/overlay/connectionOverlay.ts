import { followPlayer, isMatchOn } from "../../foundation/page/whereabouts";
import { GameConnectionOverlay } from "./GameConnectionOverlay";

/** The one overlay of the page. Whoever notices something tells it through these functions. */
export const gameConnectionOverlay = new GameConnectionOverlay();

followPlayer(
  ({ place }) => place,
  () => {
    if (isMatchOn()) gameConnectionOverlay.notifyGameStarted();
    // Also trouble with the line to a lobby is over with the lobby.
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

export function notifyCatchUpFinished(stillCatchingUp: boolean): void {
  gameConnectionOverlay.notifyCatchUpFinished(stillCatchingUp);
}

export function notifyLiveTurnProcessed(stillCatchingUp: boolean): void {
  gameConnectionOverlay.notifyLiveTurnProcessed(stillCatchingUp);
}

/** The registry of the running match has a `notifyAppBackground` of its own. */
export function overlayAppBackground(): void {
  gameConnectionOverlay.notifyAppBackground();
}

export function overlayAppForeground(): void {
  gameConnectionOverlay.notifyAppForeground();
}

export function notifyHealthyForeground(): void {
  gameConnectionOverlay.notifyHealthyForeground();
}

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
