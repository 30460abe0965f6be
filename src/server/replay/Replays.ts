import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";
import { mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import type { Finding, ReplayTask } from "./playAgain";

const mostAtOnce = Math.max(1, Math.floor(availableParallelism() / 2));

/** Plays matches again, beside the server's own work. */
export class Replays {
  private readonly running = new Set<Worker>();
  private readonly waiting: (() => void)[] = [];
  private isStopped = false;

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** Never answers once the server stops: the next process asks again. */
  async play(task: ReplayTask): Promise<Finding> {
    await this.prepareMap?.(mapDirectory(task.startInfo.config.gameMap), "map.bin");
    while (this.running.size >= mostAtOnce || this.isStopped) {
      await new Promise<void>((resolve) => this.waiting.push(resolve));
    }
    const worker = new Worker(new URL("./thread.mjs", import.meta.url), {
      workerData: { task, siteFolders: this.siteFolders },
      // What the simulation has to say is for the players' consoles.
      stdout: true,
      stderr: true,
    });
    this.running.add(worker);
    try {
      return await new Promise<Finding>((resolve, reject) => {
        worker.on("message", resolve).on("error", reject);
        worker.on("exit", () => {
          if (!this.isStopped) reject(new Error("The replay has ended without a word."));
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
