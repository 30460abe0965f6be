import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import { Threads } from "../threads/Threads";
import type { Finding, ReplayTask } from "./playAgain";

/** Plays matches again, beside the server's own work. */
export class Replays {
  /** For players who wait for their verdict. */
  private readonly threads = new Threads(Math.max(1, Math.floor(availableParallelism() / 2)));
  /** For matches that everybody has left. Whoever fills lobbies and leaves holds up nobody else. */
  private readonly lateThread = new Threads(1);
  /** Anybody can have matches judged on which nothing hangs. Coins do not wait behind them. */
  private readonly spareThread = new Threads(1);

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** Never answers once the server stops. */
  async play(task: Omit<ReplayTask, "siteFolders">, isUrgent: boolean): Promise<Finding> {
    await this.prepare(task.startInfo.config.gameMap);
    const urgentThreads = task.isPlayedOut ? this.lateThread : this.threads;
    const threads = isUrgent ? urgentThreads : this.spareThread;
    return threads.run("playAgain", { ...task, siteFolders: this.siteFolders });
  }

  /** Whether the player of a match alone has won it. */
  async isWonAlone(packed: Uint8Array, map: GameMapType): Promise<boolean> {
    await this.prepare(map);
    return this.spareThread.run("isWonAlone", { packed, siteFolders: this.siteFolders });
  }

  async stop(): Promise<void> {
    const all = [this.threads, this.lateThread, this.spareThread];
    await Promise.all(all.map((threads) => threads.stop()));
  }

  private async prepare(map: GameMapType): Promise<void> {
    await this.prepareMap?.(mapDirectory(map), "map.bin");
  }
}
