import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/**
 * Runs the executions. A new execution waits for the first tick in which it may begin. An ended
 * execution is removed in the next tick.
 */
export class TickLoop {
  private readonly active: Execution[] = [];
  /** Executions that began in the last tick. Some have ended already. */
  private begun: readonly Execution[] = [];
  private waiting: Execution[] = [];

  constructor(private readonly game: Game) {}

  add(executions: readonly Execution[]): void {
    for (const execution of executions) this.waiting.push(execution);
  }

  executions(): Execution[] {
    const active = this.active.filter((execution) => execution.isActive());
    return [...active, ...this.begun, ...this.waiting];
  }

  run(tick: number): void {
    const spawnPhase = this.game.inSpawnPhase();
    const lastSpawnTick = tick === this.game.config().numSpawnPhaseTurns();
    const mayRun = (execution: Execution) =>
      !spawnPhase || execution.activeDuringSpawnPhase?.() === true;

    const { active } = this;
    for (const execution of this.begun) active.push(execution);
    this.begun = [];
    let seen = 0;
    let kept = 0;
    try {
      while (seen < active.length) {
        const execution = active[seen++];
        if (!execution.isActive()) continue;
        // Most executions keep their index, which saves the write.
        if (kept < seen - 1) active[kept] = execution;
        kept++;
        if (lastSpawnTick && execution.spawnRole === "unplaced") continue;
        if (mayRun(execution)) execution.tick(tick);
      }
    } finally {
      active.splice(kept, seen - kept);
    }

    const waiting = this.waiting;
    this.waiting = [];
    const begun: Execution[] = [];
    const postponed: Execution[] = [];
    for (const execution of waiting) {
      if (mayRun(execution)) {
        execution.init(this.game, tick);
        begun.push(execution);
      } else {
        postponed.push(execution);
      }
    }
    if (lastSpawnTick) {
      for (const execution of begun) if (execution.spawnRole === "chosen") execution.tick(tick);
      for (const execution of active) {
        if (execution.spawnRole === "unplaced") execution.tick(tick);
      }
    }

    this.begun = begun;
    this.waiting = postponed.concat(this.waiting);
  }
}
