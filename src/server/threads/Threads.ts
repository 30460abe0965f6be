import { type MessagePort, Worker } from "node:worker_threads";
import { threadProgram } from "./program";
import type { Jobs } from "./thread";

type Input<Job extends keyof Jobs> = Parameters<Jobs[Job]>[0];
type Result<Job extends keyof Jobs> = Awaited<ReturnType<Jobs[Job]>>;

/** Does long work beside the server's own, which has to send a turn every 100 ms. */
export class Threads {
  private readonly running = new Set<Worker>();
  private readonly waiting: (() => void)[] = [];
  private isStopped = false;

  constructor(
    private readonly maxAtOnce: number,
    /**
     * One that takes more fails; see `isOutOfMemory`. It must be far above what a single call of
     * the engine can take, such as `JSON.parse`: where that goes beyond, the whole process ends.
     */
    private readonly maxMegabytes?: number,
  ) {}

  /** Never answers once the server stops: the next process asks again. */
  async run<Job extends keyof Jobs>(
    job: Job,
    input: Input<Job>,
    transferList: MessagePort[] = [],
  ): Promise<Result<Job>> {
    const program = await threadProgram();
    while (this.running.size >= this.maxAtOnce || this.isStopped) {
      await new Promise<void>((resolve) => this.waiting.push(resolve));
    }
    const worker = new Worker(program, {
      eval: typeof program === "string",
      workerData: { job, input },
      transferList,
      // What the simulation has to say is for the players' consoles.
      stdout: true,
      stderr: true,
      resourceLimits: { maxOldGenerationSizeMb: this.maxMegabytes },
    });
    this.running.add(worker);
    try {
      return await new Promise<Result<Job>>((resolve, reject) => {
        worker.on("message", resolve).on("error", reject);
        worker.on("exit", () => {
          if (!this.isStopped) reject(new Error(`The thread has ended without a word: ${job}`));
        });
      });
    } finally {
      await worker.terminate();
      this.running.delete(worker);
      this.waiting.shift()?.();
    }
  }

  async stop(): Promise<void> {
    this.isStopped = true;
    await Promise.all([...this.running].map((worker) => worker.terminate()));
  }
}

export function isOutOfMemory(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "ERR_WORKER_OUT_OF_MEMORY";
}
