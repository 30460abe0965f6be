import type { Log } from "../../Log";
import type { Match } from "../Match";
import type { Journal } from "./Journal";
import { TurnDelays } from "./TurnDelays";

/** Matches whose turns are due together share a write. */
interface Group {
  matches: Set<Match>;
  /** Their next turns are due, but perhaps the last ones are not written yet. */
  isDue: boolean;
  sentAt: number;
  beating?: Promise<void>;
}

const groupCount = 10;
/** After this, and without another failure, turns may be written again. */
const stuckMs = 5000;

/** Gives every match its turns, spread over the time between two of them. */
export class TurnClock {
  readonly delays = new TurnDelays();
  private readonly startedAt = performance.now();
  private readonly groups = Array.from(
    { length: groupCount },
    (): Group => ({ matches: new Set(), isDue: false, sentAt: this.startedAt }),
  );
  private readonly stepMs: number;
  private stepsDone = 0;
  private failedAt = Number.NEGATIVE_INFINITY;
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly turnMs: number,
    private readonly journal: Journal,
    private readonly log: Log,
    /** Called when a match is over, and out of the clock. */
    private readonly onOver: (match: Match) => void,
  ) {
    this.stepMs = turnMs / groupCount;
    this.tick();
  }

  /** The last turns could not be written. */
  get isStuck(): boolean {
    return performance.now() - this.failedAt < stuckMs;
  }

  add(match: Match): void {
    const smallest = this.groups.reduce((least, group) =>
      group.matches.size < least.matches.size ? group : least,
    );
    smallest.matches.add(match);
  }

  async stop(): Promise<void> {
    clearTimeout(this.timer);
    await Promise.all(this.groups.map(({ beating }) => beating));
  }

  private tick(): void {
    const due = Math.floor((performance.now() - this.startedAt) / this.stepMs);
    // A machine that slept does not make up for it.
    this.stepsDone = Math.max(this.stepsDone, due - groupCount);
    while (this.stepsDone < due) {
      this.stepsDone++;
      const group = this.groups[this.stepsDone % groupCount];
      group.isDue = true;
      group.beating ??= this.beatWhileDue(group).finally(() => {
        group.beating = undefined;
      });
    }
    this.timer = setTimeout(() => this.tick(), this.nextAt - performance.now());
  }

  private get nextAt(): number {
    return this.startedAt + (this.stepsDone + 1) * this.stepMs;
  }

  /** A slow write makes the next turns late, but does not cost any. */
  private async beatWhileDue(group: Group): Promise<void> {
    while (group.isDue) {
      group.isDue = false;
      await this.beat(group);
    }
  }

  private async beat(group: Group): Promise<void> {
    try {
      const turns = [...group.matches].flatMap((match) => this.turnOf(match, group));
      await this.journal.write(turns);
      for (const { play, intents } of turns) play.sendTurn(intents);
      const now = performance.now();
      if (turns.length > 0) this.delays.add(now, now - group.sentAt - this.turnMs);
      group.sentAt = now;
    } catch (error) {
      // The matches keep their turns, and try again at the next beat.
      this.failedAt = performance.now();
      this.log.error("turns not written", {}, error);
    }
  }

  private turnOf(match: Match, group: Group) {
    match.beat();
    if (match.isOver) {
      group.matches.delete(match);
      this.onOver(match);
      return [];
    }
    const { play, gameID } = match;
    const intents = play?.nextTurn();
    if (!play || intents === undefined) return [];
    return [{ play, gameID, turnNumber: play.turns.length, intents }];
  }
}
