import { GameUpdateType } from "../../src/protocol/match/gameUpdates";
import type { Turn } from "../../src/protocol/match/intents";
import type { Winner } from "../../src/protocol/match/winner";
import type { RunnerOutput } from "../../src/simulation/match/GameRunner";

/** In ticks. How often a record contains a hash of the match's state. */
const HASH_PERIOD = 100;

/** The course of a match: its turns, times and winner, and where it differs from the script. */
export class MatchLog {
  /** The turns as played, with the state hashes for a record. */
  readonly turns: Turn[] = [];
  readonly tickMs: number[] = [];
  winner: Winner | null = null;
  comparedHashes = 0;
  /** The first tick after which the state differs from that of the script. */
  firstDifference: number | null = null;

  constructor(private readonly script?: readonly Turn[]) {}

  /** Call this with every output of the match. */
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
