import type { Game } from "./Game";

/** Everything that changes a match is an execution. */
export interface Execution {
  /** Called once, at the first tick at which the execution may run. */
  init(game: Game, ticks: number): void;
  tick(ticks: number): void;
  /** An execution that returns false gets no more ticks and is removed. */
  isActive(): boolean;
  /** Unless this returns true, the execution waits for the end of the spawn phase. */
  activeDuringSpawnPhase?(): boolean;
  /**
   * In the last tick of the spawn phase, "chosen" executions run before "unplaced" ones, which
   * place the players without a spawn.
   */
  readonly spawnRole?: "chosen" | "unplaced";
}
