import { availableParallelism } from "node:os";
import { type GameMapType, mapDirectory } from "../../protocol/maps";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { PrepareMap } from "../site/files";
import { sendPages } from "../threads/pages";
import { Threads } from "../threads/Threads";
import { Claimants } from "./Claimants";
import type { EncodedTurn, ReplayResult, ReplayTask } from "./replayMatch";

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
    lowPriority: new Threads(2),
  };

  constructor(
    private readonly siteFolders: readonly string[],
    private readonly prepareMap: PrepareMap | undefined,
  ) {}

  /** `pages` holds all turns with intents. Never resolves once the server stops. */
  async play(
    match: Omit<ReplayTask, "siteFolders" | "turns">,
    pages: AsyncIterable<EncodedTurn[]>,
    queue: ReplayQueue,
    /** The accounts and networks that have caused the replay. */
    owners: readonly string[],
  ): Promise<ReplayResult> {
    await this.prepareMapOf(match.startInfo.config);
    const turns = sendPages(pages);
    const task = { ...match, turns, siteFolders: this.siteFolders };
    const options = { transferList: [turns], owners, turns: match.numTurns };
    return this.queues[queue].run("replayInThread", () => task, options);
  }

  /** Whether the player has won the single-player match whose packed record `findRecord` returns. */
  async isWonAlone(
    findRecord: () => Promise<Uint8Array | undefined>,
    gameMap: GameMapType,
    playerId: string,
  ): Promise<boolean> {
    await this.prepareMapOf({ gameMap });
    const { siteFolders } = this;
    const readTask = async () => ({ packed: await findRecord(), siteFolders });
    return this.queues.lowPriority.run("isWonAlone", readTask, { owners: [playerId] });
  }

  /** Builds the map if necessary, which can take longer than its players have to choose a start. */
  async prepareMapOf({ gameMap }: Pick<GameConfig, "gameMap">): Promise<void> {
    await this.prepareMap?.(mapDirectory(gameMap), "map.bin");
  }

  async stop(): Promise<void> {
    await Promise.all(Object.values(this.queues).map((threads) => threads.stop()));
  }
}
