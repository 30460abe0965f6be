import type { Pot } from "../coins/Pot";
import type { Log } from "../Log";
import type { ReplayQueue, Replays } from "../replay/Replays";
import type { ReplayResult } from "../replay/replayMatch";
import { networkOf } from "../sharing/limitsOf";
import type { Play } from "./Play";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";

const retryMs = 60_000;
const maxTries = 3;

interface ReplayOptions {
  /** How many turns to replay. All of them by default. */
  turns?: number;
  isPlayedOut?: boolean;
  /** The players who have caused the replay. All players by default. */
  causedBy?: readonly Seat[];
}

/** The database has failed, which is no reason to make the match void. */
class TurnsNotRead extends Error {}

/** Replays the match to answer questions that its players could answer falsely. */
export class MatchReplays {
  /** No replay has worked: there is no winner, and all coins are returned. */
  isVoid = false;
  private readonly pausedUntil = new Map<string, number>();

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly replays: Replays,
    private readonly log: Log,
  ) {}

  /** Does nothing while a check of this name still runs, or for `pauseMs` after its end. */
  async run(check: string, action: () => Promise<void>, pauseMs = 0): Promise<void> {
    if (performance.now() < (this.pausedUntil.get(check) ?? 0)) return;
    this.pausedUntil.set(check, Number.POSITIVE_INFINITY);
    let pause = retryMs;
    try {
      await action();
      pause = pauseMs;
    } catch (error) {
      this.log.error("match check failed", { game: this.play.startInfo.gameID, check }, error);
    } finally {
      this.pausedUntil.set(check, performance.now() + pause);
    }
  }

  async replay(queue: ReplayQueue, options: ReplayOptions = {}): Promise<ReplayResult> {
    const { startInfo, turns } = this.play;
    const { turns: numTurns = turns.length, isPlayedOut, causedBy = [...this.seats] } = options;
    const match = { startInfo, numTurns, isPlayedOut };
    const owners = causedBy.map(({ owner }) => networkOf(owner));
    let readError: unknown;
    async function* readTurns() {
      try {
        yield* turns.pages(numTurns);
      } catch (error) {
        readError = error;
        throw error;
      }
    }
    try {
      return await this.replays.play(match, readTurns(), queue, owners);
    } catch (error) {
      throw readError ? new TurnsNotRead("Old turns cannot be read.", { cause: readError }) : error;
    }
  }

  /**
   * Returns undefined when all tries have failed. The match is void then. Throws if the database has
   * failed: the caller tries again later.
   */
  async replayOrVoid(
    queue: ReplayQueue,
    options?: ReplayOptions,
  ): Promise<ReplayResult | undefined> {
    for (let tries = 1; tries <= maxTries; tries++) {
      try {
        return await this.replay(queue, options);
      } catch (error) {
        if (tries === maxTries && error instanceof TurnsNotRead) throw error;
        this.log.error("replay failed", { game: this.play.startInfo.gameID, tries }, error);
      }
    }
    await this.pot?.dissolve("not_verified");
    this.isVoid = true;
    return undefined;
  }
}
