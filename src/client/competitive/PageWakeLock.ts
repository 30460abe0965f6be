import { acquireScreenWakeLock, releaseScreenWakeLock } from "../session/device/screenWakeLock";

/** Keeps the screen on while a page is open. Repeated calls of a method have no effect. */
export class PageWakeLock {
  private isHeld = false;

  acquire(): void {
    if (this.isHeld) return;
    this.isHeld = true;
    void acquireScreenWakeLock();
  }

  release(): void {
    if (!this.isHeld) return;
    this.isHeld = false;
    releaseScreenWakeLock();
  }
}
