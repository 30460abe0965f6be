import type { Log } from "../../Log";
import type { Match } from "../Match";
import type { Journal } from "./Journal";
import { TurnDelays } from "./TurnDelays";

/** Matches whose turns are due at the same time, and are stored together. */
interface Group {
  matches: Set<Match>;
  /** Whether the next turns are due. The last turns may still have to be stored. */
  isDue: boolean;
  sentAt: number;
  sending?: Promise<void>;
}

const groupCount = 10;
/** How long the clock counts as stuck after a failed write. */
const stuckMs = 5000;

/** Sends the turns of all matches, in groups that are spread over the time between two turns. */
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
    /** Called when a match is over, after its removal from the clock. */
    private readonly onOver: (match: Match) => void,
  ) {
    this.stepMs = turnMs / groupCount;
    this.tick();
  }

  /** Whether turns could not be stored in the last seconds. */
  get isStuck(): boolean {
    return performance.now() - this.failedAt < stuckMs;
  }

  add(match: Match): void {
    const smallestGroup = this.groups.reduce((smallest, group) =>
      group.matches.size < smallest.matches.size ? group : smallest,
    );
    smallestGroup.matches.add(match);
  }

  async stop(): Promise<void> {
    clearTimeout(this.timer);
    await Promise.all(this.groups.map(({ sending }) => sending));
  }

  private tick(): void {
    const due = Math.floor((performance.now() - this.startedAt) / this.stepMs);
    // After the machine has slept, the missed turns are not made up for.
    this.stepsDone = Math.max(this.stepsDone, due - groupCount);
    while (this.stepsDone < due) {
      this.stepsDone++;
      const group = this.groups[this.stepsDone % groupCount];
      group.isDue = true;
      group.sending ??= this.sendWhileDue(group).finally(() => {
        group.sending = undefined;
      });
    }
    this.timer = setTimeout(() => this.tick(), this.nextAt - performance.now());
  }

  private get nextAt(): number {
    return this.startedAt + (this.stepsDone + 1) * this.stepMs;
  }

  /** A turn that became due during a slow write is sent right after it. */
  private async sendWhileDue(group: Group): Promise<void> {
    while (group.isDue) {
      group.isDue = false;
      await this.sendTurns(group);
    }
  }

  private async sendTurns(group: Group): Promise<void> {
    try {
      const turns = [...group.matches].flatMap((match) => this.turnOf(match, group));
      await this.journal.write(turns);
      for (const { play, intents } of turns) play.sendTurn(intents);
      const now = performance.now();
      if (turns.length > 0) this.delays.add(now, now - group.sentAt - this.turnMs);
      group.sentAt = now;
    } catch (error) {
      // Each match keeps the intents of this turn for the next try.
      this.failedAt = performance.now();
      this.log.error("turns not stored", {}, error);
    }
  }

  private turnOf(match: Match, group: Group) {
    match.update();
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
