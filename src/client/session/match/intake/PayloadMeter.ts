/*
 * Picks three kinds of messages out of the stream and records their size, their span or the time
 * since the previous turn. `measure` stores the latest delay, and `takeTickDelay` hands it out.
 * Ranges of empty turns don't affect the delay.
 */
import type { ServerMessage } from "../../../../protocol/connection/serverMessages";
import { jsonByteLength, recordPayloadMetrics } from "../../quality/performanceMetrics";
import type { GameView } from "../../view/GameView";
import type { TurnIntake } from "./TurnIntake";

/** Measures the server's messages for the performance report. */
export class PayloadMeter {
  private lastTickReceiveTime = 0;
  private currentTickDelay: number | undefined;

  constructor(
    private readonly turns: TurnIntake,
    private readonly game: GameView,
  ) {}

  /** Call this before the message is processed. */
  measure(message: ServerMessage): void {
    if (message.type === "start") {
      recordPayloadMetrics({ lastStartMessageBytes: jsonByteLength(message) });
    } else if (message.type === "noop_turn_range") {
      // Both ends belong to the range: turns 5 to 9 give 5.
      const span = message.endTurn - message.startTurn + 1;
      // The range isn't queued yet, so its span is added: 3 waiting turns and 5 new ones give 8.
      recordPayloadMetrics({
        lastNoopRangeSpan: span,
        noopQueueLength: this.turns.getNoopQueueLength() + span,
        pendingTurnsOnNoopArrival: this.game.pendingTurns(),
      });
    } else if (message.type === "turn") {
      recordPayloadMetrics({ lastTurnMessageBytes: jsonByteLength(message) });
      this.measureDelay();
    }
  }

  private measureDelay(): void {
    const now = performance.now();
    // Zero means that no turn has arrived yet, so the first one only sets the starting time.
    if (this.lastTickReceiveTime > 0) {
      this.currentTickDelay = now - this.lastTickReceiveTime;
      recordPayloadMetrics({ lastTurnDelayMs: this.currentTickDelay });
    }
    this.lastTickReceiveTime = now;
  }

  /** The milliseconds between the last two turns. Undefined until the next turn arrives. */
  takeTickDelay(): number | undefined {
    const delay = this.currentTickDelay;
    // Cleared, so that the same delay isn't counted twice.
    this.currentTickDelay = undefined;
    return delay;
  }
}
