/*
 * Flies one shell from the place where it was fired to its target, three tiles per tick, and deals
 * damage when the path finder has no further step. The constructor fixes the shooter and the
 * starting tile, so a warship that is later moved, captured or destroyed changes neither. The
 * shell unit is built in the first tick, and hits and misses both finish through end.
 */
import { UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { PathStatus, type PathStepper } from "../../pathfinding/PathFinder";
import { PathFinding } from "../../pathfinding/PathFinding";

const TILES_PER_TICK = 3;
const FULL_DAMAGE = 250;

/** Without its warship, a shell lasts only a limited time. */
export class ShellExecution implements Execution {
  private active = true;
  private shell: Unit | null = null;
  private destroyAtTick = -1;
  private game!: Game;
  private pathFinder!: PathStepper;
  private random!: SeededRandom;
  private readonly shooter: Player;
  private readonly spawn: TileRef;

  constructor(
    private readonly warship: Unit,
    private readonly target: Unit,
  ) {
    this.shooter = warship.owner();
    this.spawn = warship.tile();
  }

  init(game: Game, ticks: number): void {
    this.game = game;
    this.pathFinder = PathFinding.Air(game);
    this.random = new SeededRandom(ticks);
    this.active = !game.config().isUnitDisabled(UnitType.Shell);
  }

  tick(ticks: number): void {
    this.shell ??= this.shooter.buildUnit(UnitType.Shell, this.spawn);
    const { shell, target } = this;
    if (!shell.isActive()) {
      this.active = false;
      return;
    }
    const isSpent = this.destroyAtTick !== -1 && ticks >= this.destroyAtTick;
    // A target that now belongs to the shooter is spared: the shell vanishes without damage.
    if (!target.isActive() || target.owner() === this.shooter || isSpent) {
      this.end(shell);
      return;
    }
    // The deadline is set once, in the first tick that finds the warship gone. With a lifetime of
    // 50, tick 100 gives 150, and the shell is removed then if it has not hit.
    if (this.destroyAtTick === -1 && !this.warship.isActive()) {
      this.destroyAtTick = ticks + this.game.config().shellLifetime();
    }
    for (let i = 0; i < TILES_PER_TICK; i++) {
      const step = this.pathFinder.next(shell.tile(), target.tile());
      if (step.status !== PathStatus.NEXT) {
        target.modifyHealth(-this.effectOnTarget(), this.shooter);
        shell.setReachedTarget();
        this.end(shell);
        return;
      }
      shell.move(step.node);
    }
  }

  isActive(): boolean {
    return this.active;
  }

  effectOnTarget(): number {
    const damage = this.game.unitInfo(UnitType.Shell).damage ?? FULL_DAMAGE;
    const luck = this.random.nextInt(1, 6);
    // With a damage of 250, a draw of 1 gives 200, 3 gives 250 and 5 gives 300.
    return Math.round((damage / FULL_DAMAGE) * ((luck - 1) * 25 + 200));
  }

  private end(shell: Unit): void {
    this.active = false;
    shell.delete(false);
  }
}
