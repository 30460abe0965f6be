/*
 * Carries out one retreat in two steps: the first tick orders it, and the first tick at or after
 * `returnTick` executes it and ends the execution.
 */
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** In ticks. */
const RETREAT_DURATION = 20;

/** The attack stops at once, but its troops need time to return. */
export class RetreatExecution implements Execution {
  private active = true;
  private ordered = false;
  private returnTick = 0;

  constructor(
    private readonly player: Player,
    private readonly attackID: string,
  ) {}

  init(_game: Game, ticks: number): void {
    this.returnTick = ticks + RETREAT_DURATION;
  }

  tick(ticks: number): void {
    if (!this.ordered) {
      this.player.orderRetreat(this.attackID);
      this.ordered = true;
    }
    // If `init` runs at tick 100, `returnTick` is 120, so ticks up to 119 stop here.
    if (ticks < this.returnTick) return;
    this.player.executeRetreat(this.attackID);
    this.active = false;
  }

  isActive(): boolean {
    return this.active;
  }
}
