/*
 * Compares the oldest launch in a silo's queue with the cooldown in each tick, for as long as the
 * silo exists.
 */
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";

/** Reloads a silo, at most one missile per tick. `NukeExecution` launches the missiles. */
export class MissileSiloExecution implements Execution {
  private game!: Game;

  constructor(private readonly silo: Unit) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(ticks: number): void {
    if (this.silo.isUnderConstruction()) return;
    const [oldestLaunch] = this.silo.missileTimerQueue();
    // The queue is empty when no missile is waiting to be reloaded.
    if (oldestLaunch === undefined) return;
    // With a cooldown of 50, a launch at tick 100 is reloaded at tick 150.
    if (ticks - oldestLaunch >= this.game.config().SiloCooldown()) this.silo.reloadMissile();
  }

  isActive(): boolean {
    return this.silo.isActive();
  }
}
