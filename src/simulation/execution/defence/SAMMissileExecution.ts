/*
 * Flies one missile to a fixed tile and destroys the target bomb on arrival. The first tick builds
 * the missile, and each tick moves it by up to `speed` steps. Before moving, `tick` checks that
 * the shot still makes sense and otherwise removes the missile.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { PathStatus, type PathStepper } from "../../pathfinding/PathFinder";
import { PathFinding } from "../../pathfinding/PathFinding";

export class SAMMissileExecution implements Execution {
  private active = true;
  private missile: Unit | null = null;
  private game!: Game;
  private pathFinder!: PathStepper;
  private speed = 0;
  /** The launcher may be captured while the missile flies. */
  private readonly shooter: Player;

  constructor(
    private readonly launcher: Unit,
    private readonly target: Unit,
    private readonly targetTile: TileRef,
  ) {
    this.shooter = launcher.owner();
  }

  init(game: Game): void {
    this.game = game;
    this.speed = game.config().defaultSamMissileSpeed();
    this.pathFinder = PathFinding.Air(game);
    // If missiles are disabled, the execution ends without building one.
    this.active = !game.config().isUnitDisabled(UnitType.SAMMissile);
  }

  tick(): void {
    // The field stays set once the missile is built, so a missile that is destroyed in flight
    // isn't replaced.
    this.missile ??= this.shooter.buildUnit(UnitType.SAMMissile, this.launcher.tile());
    const { missile, target } = this;
    const isPointless =
      !target.isActive() || !this.launcher.isActive() || target.owner() === this.shooter;
    if (isPointless || !missile.isActive()) {
      // Takes back the mark that the launcher set when it fired, since this missile won't hit.
      target.setTargetedBySAM(false);
      if (missile.isActive()) missile.delete(false);
      this.active = false;
      return;
    }
    for (let i = 0; i < this.speed; i++) {
      const step = this.pathFinder.next(missile.tile(), this.targetTile);
      // When the path has no next step, the target is hit at once and the remaining steps of this
      // tick are dropped.
      if (step.status !== PathStatus.NEXT) {
        this.hit(missile);
        return;
      }
      missile.move(step.node);
    }
  }

  isActive(): boolean {
    return this.active;
  }

  /**
   * The message, the kill and the statistics go to the player who owned the launcher when it
   * fired.
   */
  private hit(missile: Unit): void {
    const { game, shooter, target } = this;
    const bomb = target.type();
    game.displayMessage(
      "events_display.missile_intercepted",
      MessageType.SAM_HIT,
      shooter.id(),
      undefined,
      { unit: bomb },
    );
    this.active = false;
    target.delete(true, shooter);
    missile.delete(false);
    game.stats().bombIntercept(shooter, bomb, 1);
  }
}
