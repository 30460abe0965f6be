import type { SeededRandom } from "../basics/SeededRandom";

/**
 * A computer player acts in one tick of every period, which spreads the work of hundreds of
 * players.
 */
export class ActionSchedule {
  readonly attackRate: number;
  readonly attackTick: number;

  /** The period is random, from `minPeriod` to `maxPeriod - 1` ticks. */
  constructor(random: SeededRandom, minPeriod: number, maxPeriod: number) {
    this.attackRate = random.nextInt(minPeriod, maxPeriod);
    this.attackTick = random.nextInt(0, this.attackRate);
  }

  isAttackTick(ticks: number): boolean {
    return ticks % this.attackRate === this.attackTick;
  }

  /** Extra ticks for structures, a third and two thirds of a period after the attack tick. */
  isStructureTick(ticks: number): boolean {
    const { attackRate, attackTick } = this;
    const tickInPeriod = ticks % attackRate;
    return (
      tickInPeriod === (attackTick + Math.floor(attackRate / 3)) % attackRate ||
      tickInPeriod === (attackTick + Math.floor((2 * attackRate) / 3)) % attackRate
    );
  }
}

/** Shares of a computer player's maximum troops. */
export interface TroopRatios {
  /** Needed for attacks on players. */
  trigger: number;
  /** Kept at home in attacks on players. */
  reserve: number;
  /** Kept at home in attacks on unowned land and on bots with structures. */
  expand: number;
}

export function drawTroopRatios(random: SeededRandom): TroopRatios {
  return {
    trigger: random.nextInt(50, 60) / 100,
    reserve: random.nextInt(30, 40) / 100,
    expand: random.nextInt(10, 20) / 100,
  };
}
