/**
 * Moves a clock by the time passed to `update` and runs due actions in the order they were added,
 * not by delay.
 */
interface Task {
  readonly delay: number;
  readonly action: () => void;
  triggered: boolean;
}

/** Runs each action once, after its delay in milliseconds. */
export class FxTimeline {
  private readonly tasks: Task[] = [];
  private timeElapsed = 0;

  add(delay: number, action: () => void): this {
    this.tasks.push({ delay, action, triggered: false });
    return this;
  }

  update(elapsed: number): void {
    this.timeElapsed += elapsed;
    for (const task of this.tasks) {
      if (task.triggered || task.delay > this.timeElapsed) continue;
      // Set before the call, so that an action that throws is not run again.
      task.triggered = true;
      task.action();
    }
  }

  isComplete(): boolean {
    return this.tasks.every((task) => task.triggered);
  }
}
