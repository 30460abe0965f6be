let holders = 0;
let held: WakeLockSentinel | null = null;

/** Keeps the screen on until everybody who asked for it has let go. */
export async function acquireScreenWakeLock(): Promise<void> {
  holders++;
  // The browser takes the lock back when the page is hidden, and some refuse it to a page that
  // nobody has touched yet.
  document.addEventListener("visibilitychange", requestLock);
  document.addEventListener("click", requestLock, { capture: true });
  await requestLock();
}

async function requestLock(): Promise<void> {
  if (held || document.visibilityState === "hidden" || !("wakeLock" in navigator)) return;
  try {
    const lock = await navigator.wakeLock.request("screen");
    if (holders === 0 || held) {
      await lock.release();
      return;
    }
    held = lock;
    lock.addEventListener("release", () => {
      if (held === lock) held = null;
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
  held?.release().catch(() => {});
  held = null;
}
