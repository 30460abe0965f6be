import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import { Threads } from "../threads/Threads";
import type { Finding, ReplayTask } from "./playAgain";

/** Plays matches again, beside the server's own work. */
export class Replays {
  private readonly threads = new Threads(Math.max(1, Math.floor(availableParallelism() / 2)));
  /** Anybody can have matches judged on which nothing hangs. Coins do not wait behind them. */
  private readonly spareThread = new Threads(1);

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** Never answers once the server stops. */
  async play(task: Omit<ReplayTask, "siteFolders">, isUrgent: boolean): Promise<Finding> {
    await this.prepare(task.startInfo.config.gameMap);
    const threads = isUrgent ? this.threads : this.spareThread;
    return threads.run("playAgain", { ...task, siteFolders: this.siteFolders });
  }

  /** Whether the player of a match alone has won it. */
  async isWonAlone(packed: Uint8Array, map: GameMapType): Promise<boolean> {
    await this.prepare(map);
    return this.threads.run("isWonAlone", { packed, siteFolders: this.siteFolders });
  }

  async stop(): Promise<void> {
    await Promise.all([this.threads.stop(), this.spareThread.stop()]);
  }

  private async prepare(map: GameMapType): Promise<void> {
    await this.prepareMap?.(mapDirectory(map), "map.bin");
  }
}
