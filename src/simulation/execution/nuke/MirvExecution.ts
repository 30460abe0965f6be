/*
 * Launches one missile from a silo, steers it to a separation tile and there replaces it with a
 * NukeExecution for each warhead. The init method has to run before the first tick, because it
 * sets the game, the random generator and the path finder that later steps read. The first
 * successful tick both launches and takes a first step. Losing the missile on the way ends the
 * execution without warheads.
 */
import { stringHash } from "../../../protocol/textHash";
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import type { Unit } from "../../model/Unit";
import { ParabolaUniversalPathFinder } from "../../pathfinding/air/ParabolaUniversalPathFinder";
import { PathStatus } from "../../pathfinding/PathFinder";
import { NukeExecution } from "./NukeExecution";
import { selectDestinations } from "./warheadTargets";

/** Flies a missile to a point on the way to its target, where it splits into many warheads. */
export class MirvExecution implements Execution {
  private active = true;
  private nuke: Unit | null = null;
  private game!: Game;
  private random!: SeededRandom;
  private targetPlayer!: Player | TerraNullius;
  private pathFinder!: ParabolaUniversalPathFinder;
  private spawnTile!: TileRef;
  private separationTile!: TileRef;

  constructor(
    private readonly player: Player,
    private readonly dst: TileRef,
  ) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    // The seed depends only on the tick and the player's id, so the same match gives the same
    // warhead tiles and waiting times again.
    this.random = new SeededRandom(ticks + stringHash(this.player.id()));
    // The owner is read once, here. If the tile changes hands during the flight, the warheads are
    // still aimed at the land of this first owner.
    this.targetPlayer = game.owner(this.dst);
    this.pathFinder = new ParabolaUniversalPathFinder(game, {
      increment: game.config().defaultNukeSpeed(),
    });
    if (this.targetPlayer.isPlayer() && this.targetPlayer !== this.player) {
      this.makeEnemies(this.targetPlayer);
    }
  }

  tick(): void {
    this.nuke ??= this.launch();
    // This covers two cases: a launch that was refused, where nuke is still null, and a missile
    // that was destroyed in flight. A refused launch isn't tried again.
    if (!this.nuke?.isActive()) {
      this.active = false;
      return;
    }
    const speed = this.game.config().defaultNukeSpeed();
    const step = this.pathFinder.next(this.spawnTile, this.separationTile, speed);
    if (step.status === PathStatus.NEXT) {
      this.nuke.move(step.node);
      return;
    }
    this.separate(this.nuke);
    this.active = false;
    this.game.stats().bombLand(this.player, UnitType.MIRV);
  }

  isActive(): boolean {
    return this.active;
  }

  /** Runs before the launch, and even if the launch fails. */
  private makeEnemies(target: Player): void {
    const alliance = this.player.allianceWith(target);
    if (alliance) this.player.breakAlliance(alliance);
    target.updateRelation(this.player, -100);
    this.player.updateRelation(target, -100);
  }

  private launch(): Unit | null {
    const { game, player, dst, targetPlayer } = this;
    // The result is the silo's tile or false. Tile 0 is a valid tile, so the check must compare
    // with false and not just test for a falsy value.
    const silo = player.canBuild(UnitType.MIRV, dst);
    if (silo === false) {
      console.warn("cannot build MIRV");
      return null;
    }
    const nuke = player.buildUnit(UnitType.MIRV, silo, { targetTile: dst });
    game.stats().bombLaunch(player, UnitType.MIRV);
    // The tick method reads both tiles right after the launch, so they must be set before this
    // method returns the missile.
    this.spawnTile = silo;
    this.separationTile = this.findSeparationTile(silo);
    if (targetPlayer.isPlayer()) {
      game.displayIncomingUnit(
        nuke.id(),
        "events_display.mirv_inbound",
        MessageType.MIRV_INBOUND,
        targetPlayer.id(),
        { name: player.name() },
      );
    }
    return nuke;
  }

  private findSeparationTile(silo: TileRef): TileRef {
    const { game, dst } = this;
    // The column is halfway between silo and target, but the row depends on the target alone. A
    // silo at x 10 and a target at (101, 700) give (55, 250). A target at y 300 gives row 50, and
    // on a map of height 40 the last line limits that to 39.
    const x = Math.floor((game.x(dst) + game.x(silo)) / 2);
    const y = Math.max(0, game.y(dst) - 500) + 50;
    return game.ref(x, Math.min(y, game.height() - 1));
  }

  private separate(nuke: Unit): void {
    const { game, player, dst, random } = this;
    const aim = { tile: dst, targetID: this.targetPlayer.smallID() };
    for (const tile of selectDestinations(game.map(), aim, random)) {
      const waitTicks = random.nextInt(0, 15);
      game.addExecution(new NukeExecution(UnitType.MIRVWarhead, player, tile, waitTicks));
    }
    nuke.delete(false);
  }
}
