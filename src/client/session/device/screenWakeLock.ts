let holders = 0;
let activeLock: WakeLockSentinel | null = null;

/** Keeps the screen on until the lock is released as often as it was acquired. */
export async function acquireScreenWakeLock(): Promise<void> {
  holders++;
  // Browsers release the lock when the page is hidden, and some refuse it before the first click.
  document.addEventListener("visibilitychange", requestLock);
  document.addEventListener("click", requestLock, { capture: true });
  await requestLock();
}

async function requestLock(): Promise<void> {
  if (activeLock || document.visibilityState === "hidden" || !("wakeLock" in navigator)) return;
  try {
    const lock = await navigator.wakeLock.request("screen");
    if (holders === 0 || activeLock) {
      await lock.release();
      return;
    }
    activeLock = lock;
    lock.addEventListener("release", () => {
      if (activeLock === lock) activeLock = null;
    });
  } catch (error) {
    console.warn("[ScreenWakeLock] request failed:", error);
  }
}

export function releaseScreenWakeLock(): void {
  holders = Math.max(0, holders - 1);
  if (holders > 0) return;
  document.removeEventListener("visibilitychange", requestLock);
  document.removeEventListener("click", requestLock, { capture: true });
  activeLock?.release().catch(() => {});
  activeLock = null;
}
