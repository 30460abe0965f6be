import type { Game } from "./Game";

/** Everything that changes a match is an execution. */
export interface Execution {
  /** Called once, at the first tick at which the execution may run. */
  init(game: Game, ticks: number): void;
  tick(ticks: number): void;
  /** A finished execution is ticked no more and is dropped. */
  isActive(): boolean;
  /** Without it, the execution waits for the end of the spawn phase. */
  activeDuringSpawnPhase?(): boolean;
  /**
   * The last tick of the spawn phase ends with the placements that were asked
   * for in it, and only then places whoever has not chosen.
   */
  readonly spawnRole?: "chosen" | "unplaced";
}
