/*
 * Keeps a number for each player that was ever changed and turns it into one of four relations
 * when asked. A map gives each player a fixed index into the values, and a second list names the
 * indexes that decay has to visit. Both lists must change together, or a value would stop fading.
 */
import { Relation } from "../../../protocol/vocabulary";
import { clamp } from "../../basics/numbers";
import type { Player } from "../../model/Player";

const MAX_VALUE = 100;
const DECAY_PER_TICK = 0.05;
/**
 * Snaps small values to 0. Without it, 0.02 would become -0.03, then 0.02 again, and never leave
 * the list.
 */
const ZERO_THRESHOLD = 0.1;

/**
 * The lower bounds are inclusive: -50 is Distrustful, 0 is Neutral and 50 is Friendly.
 */
export function relationFromValue(value: number): Relation {
  if (value < -50) return Relation.Hostile;
  if (value < 0) return Relation.Distrustful;
  if (value < 50) return Relation.Neutral;
  return Relation.Friendly;
}

/**
 * A player's relations to others, from -100 to 100. They are in a flat array, because every tick
 * moves all of them towards 0.
 */
export class Relations {
  private readonly indexes = new Map<Player, number>();
  private readonly values: number[] = [];
  /** The indexes of all values that are not 0. */
  private readonly nonZeroIndexes: number[] = [];

  towards(other: Player): Relation {
    const index = this.indexes.get(other);
    return relationFromValue(index === undefined ? 0 : this.values[index]);
  }

  change(other: Player, delta: number): void {
    let index = this.indexes.get(other);
    if (index === undefined) {
      index = this.values.push(0) - 1;
      this.indexes.set(other, index);
    }
    // An index can still be listed although its value is back at exactly 0. Listing it twice would
    // make it decay twice per tick.
    if (this.values[index] === 0 && !this.nonZeroIndexes.includes(index))
      this.nonZeroIndexes.push(index);
    this.values[index] = clamp(this.values[index] + delta, -MAX_VALUE, MAX_VALUE);
  }

  decay(): void {
    const { values, nonZeroIndexes } = this;
    let left = 0;
    for (const index of nonZeroIndexes) {
      const value = values[index];
      const decayed = value > 0 ? value - DECAY_PER_TICK : value + DECAY_PER_TICK;
      values[index] = Math.abs(decayed) < ZERO_THRESHOLD ? 0 : decayed;
      // Keeps the remaining indexes at the front of the same array. The write position never
      // passes the read position, so no unread index is overwritten.
      if (values[index] !== 0) nonZeroIndexes[left++] = index;
    }
    nonZeroIndexes.length = left;
  }

  /** Relations to living players, the worst relation first. */
  sorted(): { player: Player; relation: Relation }[] {
    return [...this.indexes]
      .filter(([player]) => player.isAlive())
      .sort(([, a], [, b]) => this.values[a] - this.values[b])
      .map(([player, index]) => ({ player, relation: relationFromValue(this.values[index]) }));
  }
}
