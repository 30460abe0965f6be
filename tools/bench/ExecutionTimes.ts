import type { Execution } from "../../src/simulation/model/Execution";
import type { Game } from "../../src/simulation/model/Game";

/**
 * In ticks. No multiple of the executions' own periods, so that all their work is measured alike.
 */
const PERIOD = 17;

/**
 * Measures the time of executions by class, and only in some ticks, since reading the clock takes
 * time, too.
 */
export class ExecutionTimes {
  readonly byKind: Record<string, number> = {};
  private isMeasuring = false;
  private readonly known = new Set<object>();

  constructor(game: Game) {
    const addExecution = game.addExecution.bind(game);
    game.addExecution = (...executions) => {
      for (const execution of executions) this.watch(Object.getPrototypeOf(execution));
      addExecution(...executions);
    };
    for (const execution of game.executions()) this.watch(Object.getPrototypeOf(execution));
  }

  /** Call this before every tick. Returns whether its executions are measured. */
  startTick(tick: number): boolean {
    this.isMeasuring = tick % PERIOD === 0;
    return this.isMeasuring;
  }

  private watch(kind: Execution): void {
    if (this.known.has(kind)) return;
    this.known.add(kind);
    const { init, tick } = kind;
    const { name } = kind.constructor;
    const times = this;
    const timed = <Args extends unknown[]>(work: (...args: Args) => void) =>
      function (this: Execution, ...args: Args): void {
        if (!times.isMeasuring) {
          work.apply(this, args);
          return;
        }
        const start = performance.now();
        work.apply(this, args);
        times.byKind[name] = (times.byKind[name] ?? 0) + performance.now() - start;
      };
    kind.init = timed(init);
    kind.tick = timed(tick);
  }
}
