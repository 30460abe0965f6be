/** Does something again and again, never twice at once. */
export class Rounds {
  private timer?: NodeJS.Timeout;
  private running?: Promise<void>;
  private isDue = false;
  private isStopped = false;

  constructor(
    private readonly everyMs: number,
    private readonly work: () => Promise<void>,
    private readonly onError: (error: unknown) => void,
  ) {}

  /** Does it now, or once more as soon as what is under way has ended. */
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
      await this.work().catch(this.onError);
    }
    this.running = undefined;
    if (!this.isStopped) this.timer = setTimeout(() => this.wake(), this.everyMs);
  }
}
