/** Repeats a task, with a pause after each run. */
export class RepeatedTask {
  private timer?: NodeJS.Timeout;
  private running?: Promise<void>;
  private isDue = false;
  private isStopped = false;

  constructor(
    private readonly pauseMs: number,
    private readonly task: () => Promise<void>,
    private readonly onError: (error: unknown) => void,
  ) {}

  /** Runs the task now, or again right after the current run. */
  wake(): void {
    this.isDue = true;
    if (this.running || this.isStopped) return;
    clearTimeout(this.timer);
    this.running = this.run();
  }

  async stop(): Promise<void> {
    this.isStopped = true;
    clearTimeout(this.timer);
    await this.running;
  }

  private async run(): Promise<void> {
    while (this.isDue && !this.isStopped) {
      this.isDue = false;
      await this.task().catch(this.onError);
    }
    this.running = undefined;
    if (!this.isStopped) this.timer = setTimeout(() => this.wake(), this.pauseMs);
  }
}
