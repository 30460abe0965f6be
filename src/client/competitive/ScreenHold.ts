import { acquireScreenWakeLock, releaseScreenWakeLock } from "../session/device/screenWakeLock";

/** Keeps the screen on for one page, however often that is told to open or to close. */
export class ScreenHold {
  private isHeld = false;

  take(): void {
    if (this.isHeld) return;
    this.isHeld = true;
    void acquireScreenWakeLock();
  }

  giveBack(): void {
    if (!this.isHeld) return;
    this.isHeld = false;
    releaseScreenWakeLock();
  }
}
