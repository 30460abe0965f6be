import { type MessagePort, Worker } from "node:worker_threads";
import { JobQueue } from "./JobQueue";
import { threadProgram } from "./program";
import type { Jobs } from "./thread";

type Input<Job extends keyof Jobs> = Parameters<Jobs[Job]>[0];
type Result<Job extends keyof Jobs> = Awaited<ReturnType<Jobs[Job]>>;

/** The length of a usual match, which stands for jobs of unknown length. */
const usualTurns = 12_000;

export interface JobOptions {
  transferList?: MessagePort[];
  /** The accounts and networks that have caused the job. */
  owners: readonly string[];
  /** How many turns the job replays. */
  turns?: number;
}

/** Runs long jobs in other threads, since the main thread has to send turns every 100 ms. */
export class Threads {
  private readonly running = new Set<Worker>();
  private readonly queue: JobQueue;
  private isStopped = false;

  constructor(
    maxThreads: number,
    /**
     * The limit of each thread. A job that exceeds it fails; see `isOutOfMemory`. But if a single
     * call such as `JSON.parse` goes far beyond the limit, the whole process ends.
     */
    private readonly maxMegabytes?: number,
  ) {
    this.queue = new JobQueue(maxThreads);
  }

  /** Never resolves once the server stops. The next process starts the job again. */
  async run<Job extends keyof Jobs>(
    job: Job,
    /** Called when a thread is free, so that waiting jobs take little memory. */
    readInput: () => Input<Job> | Promise<Input<Job>>,
    { transferList, owners, turns = usualTurns }: JobOptions,
  ): Promise<Result<Job>> {
    const program = await threadProgram();
    return this.queue.run(owners, turns, async (): Promise<Result<Job>> => {
      await this.haltIfStopped();
      const input = await readInput();
      await this.haltIfStopped();
      const worker = new Worker(program, {
        eval: typeof program === "string",
        workerData: { job, input },
        transferList,
        // The simulation logs for the consoles of players, not for the server's log.
        stdout: true,
        stderr: true,
        resourceLimits: { maxOldGenerationSizeMb: this.maxMegabytes },
      });
      return await this.resultOf(worker, job);
    });
  }

  async stop(): Promise<void> {
    this.isStopped = true;
    await Promise.all([...this.running].map((worker) => worker.terminate()));
  }

  /** Never resolves once the server stops. */
  private async haltIfStopped(): Promise<void> {
    if (this.isStopped) await new Promise(() => {});
  }

  private async resultOf<Job extends keyof Jobs>(worker: Worker, job: Job): Promise<Result<Job>> {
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
    }
  }
}

export function isOutOfMemory(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "ERR_WORKER_OUT_OF_MEMORY";
}
