import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/** Runs the executions. A new one waits for the first tick at which it may begin. */
export class TickLoop {
  private active: Execution[] = [];
  private waiting: Execution[] = [];

  constructor(private readonly game: Game) {}

  add(executions: readonly Execution[]): void {
    for (const execution of executions) this.waiting.push(execution);
  }

  executions(): Execution[] {
    return [...this.active, ...this.waiting];
  }

  run(tick: number): void {
    const spawnPhase = this.game.inSpawnPhase();
    const lastSpawnTick = tick === this.game.config().numSpawnPhaseTurns();
    const mayRun = (execution: Execution) =>
      !spawnPhase || execution.activeDuringSpawnPhase?.() === true;

    for (const execution of this.active) {
      if (lastSpawnTick && execution.spawnRole === "unplaced") continue;
      if (execution.isActive() && mayRun(execution)) execution.tick(tick);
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
      for (const execution of this.active) {
        if (execution.spawnRole === "unplaced") execution.tick(tick);
      }
    }

    this.active = this.active.filter((execution) => execution.isActive());
    for (const execution of begun) this.active.push(execution);
    this.waiting = postponed.concat(this.waiting);
  }
}
