import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";

/** What players and units report is left out: the game view holds it as state. */
export type LoggedUpdates = Omit<
  GameUpdates,
  GameUpdateType.Tile | GameUpdateType.Unit | GameUpdateType.Player
>;

/** What happened in one tick. The age of news counts from it, also after a long absence. */
export interface LoggedTick {
  readonly tick: number;
  readonly updates: LoggedUpdates;
}

export interface News {
  /** Oldest first. Ticks in which nothing happened are not among them. */
  readonly ticks: readonly LoggedTick[];
  /** Some ticks were dropped unread: begin anew from the state that the game view holds. */
  readonly fellBehind: boolean;
}

const MAX_TICKS = 1024;
const noNews: News = { ticks: [], fellBehind: false };

/**
 * What happened lately, for screens that look less often than the match moves on.
 * Each reads at its own pace and sees every record once.
 */
export class RecordLog {
  private ticks: LoggedTick[] = [];
  /** How many there were before the first that is still held. */
  private dropped = 0;

  append(tick: number, all: GameUpdates): void {
    const {
      [GameUpdateType.Tile]: _tiles,
      [GameUpdateType.Unit]: _units,
      [GameUpdateType.Player]: _players,
      ...updates
    } = all;
    if (Object.values(updates).every((records) => records.length === 0)) return;
    this.ticks.push({ tick, updates });
    // Half of them at once, so that a full log does not shift with every tick.
    if (this.ticks.length < 2 * MAX_TICKS) return;
    this.ticks = this.ticks.slice(MAX_TICKS);
    this.dropped += MAX_TICKS;
  }

  /** Answers what is new since its last call, first everything since the match began. */
  createReader(): () => News {
    let position = 0;
    return () => {
      const end = this.dropped + this.ticks.length;
      if (position === end) return noNews;
      const fellBehind = position < this.dropped;
      const ticks = this.ticks.slice(Math.max(0, position - this.dropped));
      position = end;
      return { ticks, fellBehind };
    };
  }
}
