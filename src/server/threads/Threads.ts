import { type MessagePort, Worker } from "node:worker_threads";
import { threadProgram } from "./program";
import type { Jobs } from "./thread";

type Input<Job extends keyof Jobs> = Parameters<Jobs[Job]>[0];
type Result<Job extends keyof Jobs> = Awaited<ReturnType<Jobs[Job]>>;

/** Runs long jobs in other threads, since the main thread has to send turns every 100 ms. */
export class Threads {
  private readonly running = new Set<Worker>();
  private readonly waiting: (() => void)[] = [];
  private isStopped = false;

  constructor(
    private readonly maxThreads: number,
    /**
     * The limit of each thread. A job that exceeds it fails; see `isOutOfMemory`. But if a single
     * call such as `JSON.parse` goes far beyond the limit, the whole process ends.
     */
    private readonly maxMegabytes?: number,
  ) {}

  /** Never resolves once the server stops. The next process starts the job again. */
  async run<Job extends keyof Jobs>(
    job: Job,
    input: Input<Job>,
    transferList: MessagePort[] = [],
  ): Promise<Result<Job>> {
    const program = await threadProgram();
    while (this.running.size >= this.maxThreads || this.isStopped) {
      await new Promise<void>((resolve) => this.waiting.push(resolve));
    }
    const worker = new Worker(program, {
      eval: typeof program === "string",
      workerData: { job, input },
      transferList,
      // The simulation logs for the consoles of players, not for the server's log.
      stdout: true,
      stderr: true,
      resourceLimits: { maxOldGenerationSizeMb: this.maxMegabytes },
    });
    this.running.add(worker);
    try {
      return await new Promise<Result<Job>>((resolve, reject) => {
        worker.on("message", resolve).on("error", reject);
        worker.on("exit", () => {
          if (!this.isStopped) reject(new Error(`The thread ended without a result: ${job}`));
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
