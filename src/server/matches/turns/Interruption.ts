import { MIN_RECONNECT_MS } from "../../../protocol/connection/connection";
import type { MatchTimes } from "../MatchTimes";

/**
 * Notices when the server can send no turns: after a restart, while the disk is full, or when the machine
 * has slept. Then turns wait for the players, who may have lost their connections.
 */
export class Interruption {
  /** How many turns the match had before. Undefined when there is no interruption. */
  turnsBefore?: number;
  /** Whether the match cannot go on, because players have not returned whose pages had given up. */
  hasLostPlayers = false;
  private havePagesGivenUp = false;
  /** In the time of `performance.now`, like `gathersUntil`. */
  private begunAt = 0;
  private gathersUntil = 0;
  /** A time of day, since `performance.now` stands still while the machine sleeps. */
  private lastTurnAt = Date.now();

  constructor(
    private readonly times: MatchTimes,
    /** Otherwise, the first player to return would win the others' coins. */
    private readonly needsAllPlayers: boolean,
  ) {}

  begin(turns: number, lastTurnAt = this.lastTurnAt): void {
    this.turnsBefore ??= turns;
    this.havePagesGivenUp ||= Date.now() - lastTurnAt >= MIN_RECONNECT_MS;
    this.begunAt = performance.now();
    this.gathersUntil = this.begunAt + this.times.gathering;
  }

  /** Call this before each try to send a turn. */
  update(turns: number): void {
    if (Date.now() - this.lastTurnAt > this.times.gathering) this.begin(turns);
  }

  /** Call this for each turn that was sent, or that waits on purpose. */
  endTurn(turns: number): void {
    // The machine may have slept while the turn was being stored.
    this.update(turns);
    this.lastTurnAt = Date.now();
  }

  /**
   * Call this for each turn during an interruption. Returns whether the turn waits for missing players.
   * If not, the interruption may be over.
   */
  isGathering(missingPlayers: number, connectedPlayers: number): boolean {
    const isMissing = missingPlayers > 0;
    const now = performance.now();
    // A player who comes and goes must not hold up the others' coins. Without players, a match ends sooner.
    const isOverdue = now - this.begunAt > 2 * this.times.emptiness;
    // The time begins when the first player is back.
    if (isMissing && connectedPlayers === 0 && !isOverdue) {
      this.gathersUntil = now + this.times.gathering;
    }
    if (now < this.gathersUntil) return isMissing;
    this.hasLostPlayers = isMissing && this.havePagesGivenUp && this.needsAllPlayers;
    if (this.hasLostPlayers) return true;
    this.turnsBefore = undefined;
    this.havePagesGivenUp = false;
    return false;
  }
}
