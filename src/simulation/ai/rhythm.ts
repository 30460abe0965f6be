import type { SeededRandom } from "../basics/SeededRandom";

/**
 * When a computer player acts: on one tick of every period, so that the work of
 * hundreds of them is spread.
 */
export class Rhythm {
  readonly attackRate: number;
  readonly attackTick: number;

  /** The period lies between the two, without the second. */
  constructor(random: SeededRandom, shortest: number, longest: number) {
    this.attackRate = random.nextInt(shortest, longest);
    this.attackTick = random.nextInt(0, this.attackRate);
  }

  isAttackTick(ticks: number): boolean {
    return ticks % this.attackRate === this.attackTick;
  }

  /** A third and two thirds of a period later there is time to build. */
  isStructureTick(ticks: number): boolean {
    const { attackRate, attackTick } = this;
    const phase = ticks % attackRate;
    return (
      phase === (attackTick + Math.floor(attackRate / 3)) % attackRate ||
      phase === (attackTick + Math.floor((2 * attackRate) / 3)) % attackRate
    );
  }
}

/** Shares of its troop cap by which a computer player decides on attacks. */
export interface TroopRatios {
  /** From here on it attacks players. */
  trigger: number;
  /** What stays at home then. */
  reserve: number;
  /** What stays at home while it only takes free land. */
  expand: number;
}

export function drawTroopRatios(random: SeededRandom): TroopRatios {
  return {
    trigger: random.nextInt(50, 60) / 100,
    reserve: random.nextInt(30, 40) / 100,
    expand: random.nextInt(10, 20) / 100,
  };
}
