import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import { Threads } from "../threads/Threads";
import type { Finding, ReplayTask } from "./playAgain";

/** Plays matches again, beside the server's own work. */
export class Replays {
  private readonly threads = new Threads(Math.max(1, Math.floor(availableParallelism() / 2)));

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** Never answers once the server stops. */
  async play(task: Omit<ReplayTask, "siteFolders">): Promise<Finding> {
    await this.prepare(task.startInfo.config.gameMap);
    return this.threads.run("playAgain", { ...task, siteFolders: this.siteFolders });
  }

  /** Whether the player of a match alone has won it. */
  async isWonAlone(packed: Uint8Array, map: GameMapType): Promise<boolean> {
    await this.prepare(map);
    return this.threads.run("isWonAlone", { packed, siteFolders: this.siteFolders });
  }

  stop(): Promise<void> {
    return this.threads.stop();
  }

  private async prepare(map: GameMapType): Promise<void> {
    await this.prepareMap?.(mapDirectory(map), "map.bin");
  }
}
