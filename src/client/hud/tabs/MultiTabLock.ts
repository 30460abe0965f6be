import { localStore } from "../../foundation/storage";

interface TabLock {
  /** The id of the tab that holds the lock. */
  owner: string;
  timestamp: number;
}

const lockKey = "multi-tab-lock";
const heartbeatIntervalMs = 1000;
const staleThresholdMs = 3000;
const penaltyMs = 10_000;

/**
 * Lets the player use only one tab at a time. All tabs share a lock in the local storage. The
 * tab that wrote it last holds it and renews it every second. All other tabs get penalties.
 * Nothing is sent to the server.
 */
export class MultiTabLock {
  private readonly tabId = `${Date.now()}-${Math.random()}`;
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined;
  private isPunished = false;
  private startPenaltyCallback: (durationMs: number) => void = () => {};

  constructor() {
    addEventListener("storage", this.onStorageEvent);
    addEventListener("pagehide", this.release);
  }

  startMonitoring(startPenalty: (durationMs: number) => void): void {
    this.startPenaltyCallback = startPenalty;
    this.writeLock();
    this.heartbeatTimer = setInterval(() => this.heartbeat(), heartbeatIntervalMs);
  }

  stopMonitoring(): void {
    clearInterval(this.heartbeatTimer);
    this.release();
    removeEventListener("storage", this.onStorageEvent);
    removeEventListener("pagehide", this.release);
  }

  private heartbeat(): void {
    const lock = parseLock(localStore.get(lockKey));
    const isFree = !lock || Date.now() - lock.timestamp > staleThresholdMs;
    if (lock?.owner === this.tabId || isFree) {
      this.writeLock();
      this.isPunished = false;
    } else {
      this.applyPunishment();
    }
  }

  /** Browsers send this event only for changes that other tabs have made. */
  private readonly onStorageEvent = ({ key, newValue }: StorageEvent): void => {
    if (key !== lockKey) return;
    const lock = parseLock(newValue);
    if (lock && lock.owner !== this.tabId) this.applyPunishment();
  };

  private applyPunishment(): void {
    if (this.isPunished) return;
    this.isPunished = true;
    this.startPenaltyCallback(penaltyMs);
    setTimeout(() => {
      this.isPunished = false;
    }, penaltyMs);
  }

  private writeLock(): void {
    const lock: TabLock = { owner: this.tabId, timestamp: Date.now() };
    localStore.set(lockKey, JSON.stringify(lock));
  }

  private readonly release = (): void => {
    if (parseLock(localStore.get(lockKey))?.owner === this.tabId) localStore.remove(lockKey);
  };
}

function parseLock(text: string | null): TabLock | null {
  if (!text) return null;
  try {
    const lock: Partial<TabLock> | null = JSON.parse(text);
    const { owner, timestamp } = lock ?? {};
    return typeof owner === "string" && typeof timestamp === "number" ? { owner, timestamp } : null;
  } catch (error) {
    console.error("Failed to parse lock", text, error);
    return null;
  }
}
