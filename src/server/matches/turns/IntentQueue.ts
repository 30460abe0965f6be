import type { TurnIntent } from "../../../protocol/match/intents";

/**
 * How many intents a player can have in one turn. Further intents wait for the next turns. With
 * 120 players, slow clients could not keep up with longer turns.
 */
const maxInTurn = 4;
/** A client that was away sends up to 64 orders at once. */
const maxWaiting = 100;

/** The intents that wait for a turn, in the order of their arrival. */
export class IntentQueue {
  private waiting: TurnIntent[] = [];
  /** Waiting intents per client id. */
  private counts = new Map<string, number>();
  /** No turns are sent until an intent ends the pause. */
  isPaused = false;

  add(intent: TurnIntent): void {
    this.waiting.push(intent);
    countOne(this.counts, intent);
  }

  hasRoomFor(clientID: string): boolean {
    return (this.counts.get(clientID) ?? 0) < maxWaiting;
  }

  /** Undefined while the match is paused. */
  take(): TurnIntent[] | undefined {
    if (this.isPaused && !this.putResumeFirst()) return undefined;
    const taken: TurnIntent[] = [];
    const { waiting } = this;
    const counts = new Map<string, number>();
    this.waiting = [];
    this.counts = new Map();
    for (const intent of waiting) {
      // Intents after a pause wait for its end.
      if (this.isPaused || (counts.get(intent.clientID) ?? 0) >= maxInTurn) {
        this.add(intent);
        continue;
      }
      if (intent.type === "toggle_pause") this.isPaused = intent.paused;
      countOne(counts, intent);
      taken.push(intent);
    }
    return taken;
  }

  /** If the host has pressed the pause button several times, the last press counts. */
  private putResumeFirst(): boolean {
    const last = this.waiting.filter(isPauseOrder).at(-1);
    if (!last || last.paused) return false;
    this.waiting = [last, ...this.waiting.filter((intent) => !isPauseOrder(intent))];
    this.isPaused = false;
    return true;
  }
}

function isPauseOrder(intent: TurnIntent): intent is TurnIntent & { type: "toggle_pause" } {
  return intent.type === "toggle_pause";
}

function countOne(counts: Map<string, number>, { clientID }: TurnIntent): void {
  counts.set(clientID, (counts.get(clientID) ?? 0) + 1);
}
