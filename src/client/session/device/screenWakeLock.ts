let holders = 0;
let held: WakeLockSentinel | null = null;

/** Keeps the screen on until everybody who asked for it has let go. */
export async function acquireScreenWakeLock(): Promise<void> {
  holders++;
  if (held || !("wakeLock" in navigator)) return;
  try {
    const lock = await navigator.wakeLock.request("screen");
    if (holders === 0 || held) {
      await lock.release();
      return;
    }
    held = lock;
    // The browser takes it back when the page is hidden.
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
  held?.release().catch(() => {});
  held = null;
}
