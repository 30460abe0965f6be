import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";

/** Without the updates of tiles, units and players, whose current state is in `GameView`. */
export type LoggedUpdates = Omit<
  GameUpdates,
  GameUpdateType.Tile | GameUpdateType.Unit | GameUpdateType.Player
>;

/** The events of one tick. Their age is counted from `tick`, even if they are read later. */
export interface LoggedTick {
  readonly tick: number;
  readonly updates: LoggedUpdates;
}

export interface News {
  /** The oldest first, without ticks in which nothing happened. */
  readonly ticks: readonly LoggedTick[];
  /** Some ticks were dropped before this reader has read them. Use the state in `GameView`. */
  readonly fellBehind: boolean;
}

const MAX_TICKS = 1024;
const noNews: News = { ticks: [], fellBehind: false };

/**
 * Recent events, for screens that don't read every update when it arrives. Each reader gets every
 * event once.
 */
export class RecordLog {
  private ticks: LoggedTick[] = [];
  /** The number of ticks that were dropped from the beginning of the log. */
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
    // Drops half of the log at once, because dropping one tick at a time would be slow.
    if (this.ticks.length < 2 * MAX_TICKS) return;
    this.ticks = this.ticks.slice(MAX_TICKS);
    this.dropped += MAX_TICKS;
  }

  /** The reader returns all events since its last call, and at first all since the match began. */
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
