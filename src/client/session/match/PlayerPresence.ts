/*
 * Funnels the reports of a return (browser `online`, a visible page, or a call of
 * `onAppForeground`) into one method, which wakes the audio, tells the watchdog and reconnects if
 * the socket is gone. Only `onAppBackground` marks the player as away: a hidden browser tab
 * changes nothing here until it is visible again.
 */
import type { Transport } from "../connection/Transport";
import { type ActiveGameSession, setActiveGameSession } from "../overlay/activeGameSession";
import {
  notifyHealthyForeground,
  notifyServerSilence,
  overlayAppBackground,
  overlayAppForeground,
} from "../overlay/connectionOverlay";
import type { MatchAudio } from "./MatchAudio";
import type { ServerLink } from "./ServerLink";

/** The page, the browser and the phone app may each report the same return. */
const debounceMs = 500;

/** Notices when the player of a remote match leaves or returns to the page, and reconnects. */
export class PlayerPresence implements ActiveGameSession {
  private backgroundPaused = false;
  private lastForegroundAt = 0;

  constructor(
    private readonly transport: Transport,
    private readonly server: ServerLink,
    private readonly audio: MatchAudio,
  ) {}

  listen(signal: AbortSignal): void {
    setActiveGameSession(this);
    signal.addEventListener("abort", () => setActiveGameSession(null));
    window.addEventListener("offline", () => notifyServerSilence(true), { signal });
    window.addEventListener("online", this.onBrowserConnectivityRegained, { signal });
    document.addEventListener("visibilitychange", this.onBrowserVisibilityChange, { signal });
  }

  isAway(): boolean {
    return this.backgroundPaused;
  }

  isMultiplayer(): boolean {
    return !this.transport.isLocal;
  }

  onAppBackground(): void {
    this.backgroundPaused = true;
    // Forgets the last return, so that a player who leaves and comes back within 500 ms isn't
    // caught by the debounce.
    this.lastForegroundAt = 0;
    this.audio.suspend();
    overlayAppBackground();
  }

  onAppForeground(): void {
    const now = Date.now();
    // If a return is handled at 1000 ms, a second report at 1200 ms stops here, and one at 1500 ms
    // passes.
    if (now - this.lastForegroundAt < debounceMs) return;
    this.lastForegroundAt = now;
    this.backgroundPaused = false;
    this.audio.resume();
    this.server.watchdog.noteForeground();
    // After a desync, more reconnects can't repair the state, so the budget stays as it is.
    if (!this.server.isDesynced()) this.transport.resetReconnectBudget();
    // A socket that is still connecting counts as healthy, so that no second attempt is started on
    // top of it.
    if (this.transport.isSocketOpen() || this.transport.isSocketConnecting()) {
      notifyHealthyForeground();
    } else {
      overlayAppForeground();
      this.transport.reconnectNow();
    }
  }

  private readonly onBrowserConnectivityRegained = (): void => this.onAppForeground();

  private readonly onBrowserVisibilityChange = (): void => {
    if (document.visibilityState === "visible") this.onAppForeground();
  };
}
