import { clamp } from "../../../simulation/basics/numbers";

const KEPT_VALUES = 60;

/** The latest values with their sum, which makes the mean fast to compute. */
class RecentValues {
  private values: number[] = [];
  private sum = 0;

  push(value: number): void {
    this.sum += value;
    if (this.values.push(value) > KEPT_VALUES) this.sum -= this.values.shift() ?? 0;
  }

  get mean(): number {
    return this.values.length === 0 ? 0 : this.sum / this.values.length;
  }

  get max(): number {
    return Math.max(0, ...this.values);
  }
}

/** Measures the frames per second. Times are in milliseconds. */
export class FrameRates {
  currentFPS = 0;
  averageFPS = 0;
  frameTime = 0;
  private readonly frameTimes = new RecentValues();
  private readonly fpsHistory = new RecentValues();
  private lastTime = 0;
  private lastSecondTime = 0;
  private framesThisSecond = 0;

  record(now: number): void {
    if (this.lastTime === 0) {
      this.lastTime = this.lastSecondTime = now;
      return;
    }
    this.frameTimes.push(now - this.lastTime);
    this.lastTime = now;
    this.currentFPS = Math.round(1000 / this.frameTimes.mean);
    this.frameTime = Math.round(this.frameTimes.mean);
    this.framesThisSecond++;
    if (now - this.lastSecondTime < 1000) return;
    this.fpsHistory.push(this.framesThisSecond);
    this.averageFPS = Math.round(this.fpsHistory.mean);
    this.framesThisSecond = 0;
    this.lastSecondTime = now;
  }
}

/** Measures the ticks per second, and how long they take. Times are in milliseconds. */
export class TickRates {
  currentTPS = 0;
  averageTPS = 0;
  readonly execution = new RecentValues();
  readonly delay = new RecentValues();
  private tickTimestamps: number[] = [];
  /** The indexes of the first time stamps in the last second and in the last minute. */
  private secondStart = 0;
  private minuteStart = 0;

  record(now: number): void {
    const times = this.tickTimestamps;
    times.push(now);
    while (now - times[this.secondStart] > 1000) this.secondStart++;
    while (now - times[this.minuteStart] > 60_000) this.minuteStart++;
    this.currentTPS = times.length - this.secondStart;
    const seconds = clamp((now - times[this.minuteStart]) / 1000, 1, 60);
    this.averageTPS = Math.round(((times.length - this.minuteStart) / seconds) * 10) / 10;
    if (this.minuteStart <= 4000) return;
    this.tickTimestamps = times.slice(this.minuteStart);
    this.secondStart -= this.minuteStart;
    this.minuteStart = 0;
  }
}

/** To two decimals. */
export const rounded = (ms: number) => Math.round(ms * 100) / 100;
