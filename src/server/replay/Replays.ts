import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import { sendPages } from "../threads/pages";
import { Threads } from "../threads/Threads";
import { Claimants } from "./Claimants";
import type { ReplayResult, ReplayTask } from "./replayMatch";

/** Each queue has its own threads, so that replays in one never delay those in another. */
export type ReplayQueue = "verdicts" | "abandoned" | "hashes" | "lowPriority";

/** Replays matches in other threads. */
export class Replays {
  readonly claimants = new Claimants();
  private readonly queues: Record<ReplayQueue, Threads> = {
    /** For players who wait for their prizes. */
    verdicts: new Threads(Math.max(1, Math.floor(availableParallelism() / 2))),
    /** For matches that all players have left. Players can cause many of these. */
    abandoned: new Threads(1),
    /** To find out which clients have a wrong state. */
    hashes: new Threads(1),
    /** For matches without coins or a rank, and for players who have sent false reports. */
    lowPriority: new Threads(1),
  };

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** `pages` holds the intents of every turn. Never resolves once the server stops. */
  async play(
    match: Omit<ReplayTask, "siteFolders" | "turns">,
    pages: AsyncIterator<string[]>,
    queue: ReplayQueue,
  ): Promise<ReplayResult> {
    await this.prepare(match.startInfo.config.gameMap);
    const turns = sendPages(pages);
    const task = { ...match, turns, siteFolders: this.siteFolders };
    return this.queues[queue].run("playAgainInThread", task, [turns]);
  }

  async isWonAlone(packed: Uint8Array, map: GameMapType): Promise<boolean> {
    await this.prepare(map);
    return this.queues.lowPriority.run("isWonAlone", { packed, siteFolders: this.siteFolders });
  }

  async stop(): Promise<void> {
    await Promise.all(Object.values(this.queues).map((threads) => threads.stop()));
  }

  private async prepare(map: GameMapType): Promise<void> {
    await this.prepareMap?.(mapDirectory(map), "map.bin");
  }
}
