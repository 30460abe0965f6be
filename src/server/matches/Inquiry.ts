import type { Pot } from "../coins/Pot";
import type { Log } from "../Log";
import type { Finding } from "../replay/playAgain";
import type { ReplayQueue, Replays } from "../replay/Replays";
import type { Play } from "./Play";

/** What has failed is tried again after this. */
const restMs = 60_000;
const maxTries = 3;

interface Extent {
  /** Otherwise all that there are. */
  turns?: number;
  isPlayedOut?: boolean;
}

/** Finds out by playing the match again what its players cannot be asked. */
export class Inquiry {
  /** Nobody can say who has won, and all coins are back. */
  isVoid = false;
  private readonly restsUntil = new Map<string, number>();

  constructor(
    private readonly play: Play,
    private readonly pot: Pot | undefined,
    private readonly replays: Replays,
    private readonly log: Log,
  ) {}

  /** Does nothing while the same question is being answered, nor for a while after that. */
  async ask(question: string, answer: () => Promise<void>, pauseMs = 0): Promise<void> {
    if (Date.now() < (this.restsUntil.get(question) ?? 0)) return;
    this.restsUntil.set(question, Number.POSITIVE_INFINITY);
    let pause = restMs;
    try {
      await answer();
      pause = pauseMs;
    } catch (error) {
      this.log.error("match not judged", { game: this.play.startInfo.gameID, question }, error);
    } finally {
      this.restsUntil.set(question, Date.now() + pause);
    }
  }

  replay(queue: ReplayQueue, { turns, isPlayedOut }: Extent = {}): Promise<Finding> {
    const { startInfo, turns: log } = this.play;
    return this.replays.play({ startInfo, isPlayedOut }, log.intents(turns), queue);
  }

  /** Where not even this works, it gives nothing, and the match is void. */
  async replayOrVoid(queue: ReplayQueue, extent?: Extent): Promise<Finding | undefined> {
    for (let tries = 1; tries <= maxTries; tries++) {
      try {
        return await this.replay(queue, extent);
      } catch (error) {
        this.log.error("replay failed", { game: this.play.startInfo.gameID, tries }, error);
      }
    }
    await this.pot?.dissolve("not_verified");
    this.isVoid = true;
    return undefined;
  }
}
