import type { TurnIntent } from "../../../protocol/match/intents";

/** What a player can order in one turn. The rest waits for the next ones. */
const mostInTurn = 20;
/** A client that was away sends up to 64 at once. */
const mostWaiting = 100;

/** The orders that wait for their turn, in the order in which they came. */
export class IntentQueue {
  private waiting: TurnIntent[] = [];
  /** No turns are sent, until somebody's order ends the pause. */
  isPaused = false;

  add(intent: TurnIntent): void {
    this.waiting.push(intent);
  }

  hasRoomFor(clientID: string): boolean {
    return this.waiting.filter((intent) => intent.clientID === clientID).length < mostWaiting;
  }

  /** Undefined while there are no turns. */
  take(): TurnIntent[] | undefined {
    if (this.isPaused && !this.putResumeFirst()) return undefined;
    const taken: TurnIntent[] = [];
    const left: TurnIntent[] = [];
    const counts = new Map<string, number>();
    for (const intent of this.waiting) {
      const count = counts.get(intent.clientID) ?? 0;
      // A pause ends its turn.
      if (this.isPaused || count >= mostInTurn) {
        left.push(intent);
        continue;
      }
      if (intent.type === "toggle_pause") this.isPaused = intent.paused;
      counts.set(intent.clientID, count + 1);
      taken.push(intent);
    }
    this.waiting = left;
    return taken;
  }

  private putResumeFirst(): boolean {
    const place = this.waiting.findIndex(
      (intent) => intent.type === "toggle_pause" && !intent.paused,
    );
    if (place === -1) return false;
    this.waiting.unshift(...this.waiting.splice(place, 1));
    this.isPaused = false;
    return true;
  }
}
