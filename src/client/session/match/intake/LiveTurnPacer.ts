import type { Turn } from "../../../../protocol/match/intents";
import { onNextFrame } from "./onNextFrame";

/** Spreads groups of empty turns over several frames, so that the match runs smoothly. */
export class LiveTurnPacer {
  private queue: Turn[] = [];
  private cancelPump: (() => void) | null = null;

  constructor(
    /** Returns false if an earlier turn is missing. */
    private readonly applyTurn: (turn: Turn) => boolean,
    private readonly onGap: () => void,
  ) {}

  enqueue(turns: readonly Turn[]): void {
    this.queue.push(...turns);
    this.schedulePump();
  }

  /** Applies all queued turns. If one is missing, drops the rest and returns false. */
  flushSync(): boolean {
    this.cancelPump?.();
    this.cancelPump = null;
    return this.apply(this.queue.length);
  }

  getQueueLength(): number {
    return this.queue.length;
  }

  stop(): void {
    this.cancelPump?.();
    this.cancelPump = null;
    this.queue = [];
  }

  private schedulePump(): void {
    if (this.queue.length === 0) return;
    this.cancelPump ??= onNextFrame(() => {
      this.cancelPump = null;
      this.apply(turnsPerFrame(this.queue.length));
      this.schedulePump();
    });
  }

  private apply(count: number): boolean {
    for (const turn of this.queue.splice(0, count)) {
      if (this.applyTurn(turn)) continue;
      this.queue = [];
      this.onGap();
      return false;
    }
    return true;
  }
}

function turnsPerFrame(queueLength: number): number {
  if (queueLength > 40) return 16;
  if (queueLength > 20) return 8;
  return queueLength > 8 ? 4 : 2;
}
