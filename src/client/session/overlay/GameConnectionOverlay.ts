import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { getActiveGameSession } from "./activeGameSession";

export type ConnectionPhase =
  "hidden" | "syncing" | "resyncing" | "reconnecting" | "paused" | "fatal";

declare global {
  interface WindowEventMap {
    "game-connection-state": CustomEvent<{ phase: ConnectionPhase }>;
  }
}

const overlayWatchdogMs = 30_000;
const overlayCatchUpTickThreshold = 10;

/**
 * Decides which state of the connection the player sees. The transport, the match and the renderer
 * report to it. All matches of the page use the same instance.
 */
export class GameConnectionOverlay {
  private phase: ConnectionPhase = "hidden";
  private inActiveGame = false;
  private catchUpMode = false;
  private catchUpFinished = false;
  /** Counted since the last problem with the connection. */
  private liveTurnsAfterReconnect = 0;
  /** The phase is "syncing" because the simulation is slow, not because of the connection. */
  private syncingPromotedByTick = false;
  private catchingUpTickCount = 0;
  /** The server's messages are overdue, although the socket is still open. */
  private isServerSilent = false;
  private watchdogTimer: ReturnType<typeof setTimeout> | undefined;

  notifyGameStarted(): void {
    this.inActiveGame = true;
    this.publish();
  }

  notifyGameStopped(): void {
    this.inActiveGame = false;
    this.catchUpMode = false;
    this.catchingUpTickCount = 0;
    this.isServerSilent = false;
    this.forgetProgress();
    this.setPhase("hidden");
  }

  notifyWsOpen({ inActiveGame }: { inActiveGame: boolean }): void {
    if (this.phase !== "reconnecting") return;
    if (inActiveGame) this.setPhase("syncing");
    // In a lobby, no turns will follow that could hide the overlay.
    else if (!this.inActiveGame) this.setPhase("hidden");
  }

  notifyReconnecting(): void {
    if (this.phase === "fatal") return;
    this.forgetProgress();
    this.setPhase("reconnecting");
  }

  notifyResyncing(): void {
    if (this.phase === "fatal") return;
    this.catchUpMode = true;
    this.forgetProgress();
    this.setPhase("resyncing");
  }

  notifyCatchUpStarted(): void {
    if (!this.mayShow()) return;
    this.catchUpMode = true;
    this.forgetProgress();
    this.setPhase("syncing");
  }

  notifyCatchUpFinished(stillCatchingUp: boolean): void {
    this.catchUpMode = false;
    this.catchUpFinished = true;
    this.tryHide(stillCatchingUp);
  }

  notifyLiveTurnProcessed(stillCatchingUp: boolean): void {
    this.liveTurnsAfterReconnect++;
    this.tryHide(stillCatchingUp);
  }

  notifyAppBackground(): void {
    if (this.inActiveGame) this.setPhase("paused");
  }

  notifyAppForeground(): void {
    if (this.inActiveGame) this.notifyReconnecting();
  }

  notifyHealthyForeground(): void {
    if (this.inActiveGame && this.phase !== "fatal") this.setPhase("hidden");
  }

  /** Does not change the phase, because the silence may end without a reconnect. */
  notifyServerSilence(isSilent: boolean): void {
    if (isSilent === this.isServerSilent) return;
    this.isServerSilent = isSilent;
    this.publish();
  }

  notifyConnectionFatal(): void {
    this.setPhase("fatal");
  }

  notifyGameTick(catchingUp: boolean): void {
    if (!this.mayShow() || this.phase === "paused" || this.phase === "fatal") return;
    if (!catchingUp) {
      this.catchingUpTickCount = 0;
      if (this.phase === "syncing") this.tryHide(false);
      return;
    }
    this.catchingUpTickCount++;
    if (this.catchingUpTickCount < overlayCatchUpTickThreshold || this.phase === "syncing") return;
    this.syncingPromotedByTick = true;
    this.setPhase("syncing");
  }

  /** The phase to show. Problems with the connection are shown even before a match runs. */
  getPhase(): ConnectionPhase {
    if (this.phase === "hidden" && this.isServerSilent) return "reconnecting";
    const isAlwaysShown = this.phase === "reconnecting" || this.phase === "resyncing";
    return isAlwaysShown || this.mayShow() ? this.phase : "hidden";
  }

  shouldShowOverlay(): boolean {
    return this.getPhase() !== "hidden";
  }

  private mayShow(): boolean {
    return this.inActiveGame || getActiveGameSession() !== null;
  }

  private forgetProgress(): void {
    this.liveTurnsAfterReconnect = 0;
    this.catchUpFinished = false;
    this.syncingPromotedByTick = false;
  }

  private tryHide(stillCatchingUp: boolean): void {
    if (this.phase === "fatal") return;
    if (this.inActiveGame) {
      const isBack =
        this.liveTurnsAfterReconnect > 0 || this.catchUpFinished || this.syncingPromotedByTick;
      if (this.phase === "reconnecting" || this.catchUpMode || stillCatchingUp || !isBack) return;
    }
    this.setPhase("hidden");
  }

  private setPhase(phase: ConnectionPhase): void {
    this.phase = phase;
    clearTimeout(this.watchdogTimer);
    if (phase === "syncing" || phase === "resyncing" || phase === "reconnecting") {
      this.watchdogTimer = setTimeout(warnOfLongProblem, overlayWatchdogMs);
    } else {
      this.syncingPromotedByTick = false;
    }
    this.publish();
  }

  private publish(): void {
    dispatchConnectionPhase(this.getPhase());
  }
}

function warnOfLongProblem(): void {
  console.warn("[GameConnectionOverlay] Watchdog: still unresolved; keeping overlay visible");
}

export function dispatchConnectionPhase(phase: ConnectionPhase): void {
  dispatchWindowEvent("game-connection-state", { phase });
}
