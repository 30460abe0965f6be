import type { TurnIntent } from "../../../protocol/match/intents";

/**
 * What a player can order in one turn. The rest waits for the next turns. Slow clients could not
 * keep up with longer turns of 120 players.
 */
const maxInTurn = 4;
/** A client that was away sends up to 64 orders at once. */
const maxWaiting = 100;

/** The orders that wait for their turn, in the order in which they came. */
export class IntentQueue {
  private waiting: TurnIntent[] = [];
  /** How many of these are whose. */
  private counts = new Map<string, number>();
  /** In a pause no turns are sent, until an order ends the pause. */
  isPaused = false;

  add(intent: TurnIntent): void {
    this.waiting.push(intent);
    countOne(this.counts, intent);
  }

  hasRoomFor(clientID: string): boolean {
    return (this.counts.get(clientID) ?? 0) < maxWaiting;
  }

  /** Undefined while there are no turns. */
  take(): TurnIntent[] | undefined {
    if (this.isPaused && !this.putResumeFirst()) return undefined;
    const taken: TurnIntent[] = [];
    const { waiting } = this;
    const counts = new Map<string, number>();
    this.waiting = [];
    this.counts = new Map();
    for (const intent of waiting) {
      // A pause ends its turn.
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

  /** Of several presses on one button, the last one counts. */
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
