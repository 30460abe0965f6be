import { Relation } from "../../../protocol/vocabulary";
import { clamp } from "../../basics/numbers";
import type { Player } from "../../model/Player";

const EXTREME = 100;
const DECAY = 0.05;
const FORGOTTEN = 0.1;

export function relationFromValue(value: number): Relation {
  if (value < -50) return Relation.Hostile;
  if (value < 0) return Relation.Distrustful;
  if (value < 50) return Relation.Neutral;
  return Relation.Friendly;
}

/**
 * How a player feels about others, from -100 to 100. The feelings stand in one plain
 * list, since they fade on every tick until nothing is left of them.
 */
export class Relations {
  private readonly places = new Map<Player, number>();
  private readonly values: number[] = [];
  /** The places of all that is not 0. */
  private readonly fading: number[] = [];

  towards(other: Player): Relation {
    const place = this.places.get(other);
    return relationFromValue(place === undefined ? 0 : this.values[place]);
  }

  change(other: Player, delta: number): void {
    let place = this.places.get(other);
    if (place === undefined) {
      place = this.values.push(0) - 1;
      this.places.set(other, place);
    }
    if (this.values[place] === 0 && !this.fading.includes(place)) this.fading.push(place);
    this.values[place] = clamp(this.values[place] + delta, -EXTREME, EXTREME);
  }

  decay(): void {
    const { values, fading } = this;
    let left = 0;
    for (const place of fading) {
      const value = values[place];
      const faded = value > 0 ? value - DECAY : value + DECAY;
      values[place] = Math.abs(faded) < FORGOTTEN ? 0 : faded;
      if (values[place] !== 0) fading[left++] = place;
    }
    fading.length = left;
  }

  /** Those towards the living, worst first. */
  sorted(): { player: Player; relation: Relation }[] {
    return [...this.places]
      .filter(([player]) => player.isAlive())
      .sort(([, a], [, b]) => this.values[a] - this.values[b])
      .map(([player, place]) => ({ player, relation: relationFromValue(this.values[place]) }));
  }
}
