import { GameUpdateType } from "../../src/protocol/match/gameUpdates";
import type { Turn } from "../../src/protocol/match/intents";
import type { Winner } from "../../src/protocol/match/winner";
import type { RunnerOutput } from "../../src/simulation/match/GameRunner";

/** How often a record holds the state of its match. */
const HASH_PERIOD = 100;

/** What there is to remember of a match besides its final state. */
export class MatchLog {
  /** As they were played, with the hashes that a record holds. */
  readonly turns: Turn[] = [];
  readonly tickMs: number[] = [];
  winner: Winner | null = null;
  comparedHashes = 0;
  /** The first tick after which the match was another than the one of the script. */
  firstDifference: number | null = null;

  constructor(private readonly script?: readonly Turn[]) {}

  /** To be called with everything that the match tells the page. */
  read(output: RunnerOutput): void {
    if ("errMsg" in output) {
      throw new Error(`tick ${this.turns.length - 1}: ${output.stack ?? output.errMsg}`);
    }
    for (const { winner } of output.updates[GameUpdateType.Win]) this.winner = winner;
    for (const { tick, hash } of output.updates[GameUpdateType.Hash]) {
      if (tick % HASH_PERIOD === 0) this.turns[tick].hash = hash;
      this.compare(tick, hash);
    }
  }

  private compare(tick: number, hash: number): void {
    const expected = this.script?.[tick].hash;
    if (typeof expected !== "number") return;
    this.comparedHashes++;
    if (hash !== expected) this.firstDifference ??= tick;
  }
}
