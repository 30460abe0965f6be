import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import type { Turn } from "../../src/protocol/match/intents";

/** A recorded match, and how a shell has to play it. */
export interface ShellJob {
  startInfo: GameStartInfo;
  turns: readonly Turn[];
  /** The folder with the map's files. */
  mapFolder: string;
  /** The state is hashed every `every` ticks in this range. */
  digest: { from: number; every: number; to?: number };
  /** After this tick, the whole state is printed and the run ends. */
  describe?: number;
  /** How many turns arrive at once. */
  batch: number;
  /** Whether queries are sent between two batches, as pages do. */
  withQueries: boolean;
  /** For how many ticks another match is played first. */
  ticksBefore: number;
}
