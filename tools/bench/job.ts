import type { GameStartInfo } from "../../src/protocol/match/gameStart";

export interface BenchJob {
  startInfo: GameStartInfo;
  ticks: number;
  mapFolder: string;
}

/** Times are in milliseconds, memory in bytes. */
export interface Measurement {
  loadMs: number;
  tickMs: number[];
  /** The time of each class of executions in the measured ticks. */
  executionMs: Record<string, number>;
  measuredTicksMs: number;
  memory: { loaded: number; halfway: number; end: number; peak: number };
}
