const RECONNECT_MAX_ATTEMPTS = 12;
const RECONNECT_IMMEDIATE_DELAY_MS = 1500;
const firstDelayMs = 1000;
const maxDelayMs = 30_000;
const jitterMs = 400;

export interface ReconnectPlan {
  /** Reconnects soon, regardless of earlier attempts. */
  immediate?: boolean;
  /** False for a wait that the server has requested, which isn't a failed attempt. */
  countAttempt?: boolean;
  minDelayMs?: number;
}

/** Counts the attempts to reconnect, and makes each wait longer than the last. */
export class ReconnectTimer {
  /** The number of counted attempts since the last stable connection. */
  attempts = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isBackingOff = false;

  isRunning(): boolean {
    return this.timer !== undefined;
  }

  hasNoAttemptsLeft(): boolean {
    return this.attempts >= RECONNECT_MAX_ATTEMPTS;
  }

  /** Whether the timer only waits because of earlier failures, not for the server. */
  canSkipWait(): boolean {
    return this.isRunning() && this.isBackingOff;
  }

  /** Returns the time until the reconnect, in milliseconds. */
  start(
    { immediate = false, countAttempt = true, minDelayMs = 0 }: ReconnectPlan,
    reconnect: () => void,
  ): number {
    const backOffMs = Math.min(maxDelayMs, firstDelayMs * 2 ** this.attempts);
    const waitMs = immediate ? RECONNECT_IMMEDIATE_DELAY_MS : backOffMs;
    const delayMs = Math.max(minDelayMs, waitMs + Math.floor(Math.random() * jitterMs));
    if (countAttempt) this.attempts++;
    this.isBackingOff = countAttempt && !immediate;
    this.timer = setTimeout(() => {
      this.timer = undefined;
      reconnect();
    }, delayMs);
    return delayMs;
  }

  /** An attempt that was not made does not count. */
  cancel(): void {
    if (!this.isRunning()) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.attempts = Math.max(0, this.attempts - 1);
  }
}
