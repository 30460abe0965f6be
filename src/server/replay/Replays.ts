import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { PrepareMap } from "../site/files";
import { sendPages } from "../threads/pages";
import { Threads } from "../threads/Threads";
import { Claimants } from "./Claimants";
import type { Finding, ReplayTask } from "./playAgain";

/** None of them waits for another. */
export type ReplayQueue = "verdicts" | "late" | "hashes" | "spare";

/** Plays matches again, beside the server's own work. */
export class Replays {
  readonly claimants = new Claimants();
  private readonly queues: Record<ReplayQueue, Threads> = {
    /** For players who wait for their prizes. */
    verdicts: new Threads(Math.max(1, Math.floor(availableParallelism() / 2))),
    /** For matches that everybody has left. Whoever fills lobbies and leaves holds up nobody else. */
    late: new Threads(1),
    /** To find out whose game has gone astray. */
    hashes: new Threads(1),
    /** Anybody can have matches judged on which nothing hangs. Coins do not wait behind them. */
    spare: new Threads(1),
  };

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** Takes the intents of every turn page by page. Never answers once the server stops. */
  async play(
    match: Omit<ReplayTask, "siteFolders" | "turns">,
    pages: AsyncIterator<string[]>,
    queue: ReplayQueue,
  ): Promise<Finding> {
    await this.prepare(match.startInfo.config.gameMap);
    const turns = sendPages(pages);
    const task = { ...match, turns, siteFolders: this.siteFolders };
    return this.queues[queue].run("playSentAgain", task, [turns]);
  }

  /** Whether the player of a match alone has won it. */
  async isWonAlone(packed: Uint8Array, map: GameMapType): Promise<boolean> {
    await this.prepare(map);
    return this.queues.spare.run("isWonAlone", { packed, siteFolders: this.siteFolders });
  }

  async stop(): Promise<void> {
    await Promise.all(Object.values(this.queues).map((threads) => threads.stop()));
  }

  private async prepare(map: GameMapType): Promise<void> {
    await this.prepareMap?.(mapDirectory(map), "map.bin");
  }
}
