/*
 * Takes a bomb from the silo to its blast, one step per tick: launch, waiting, flight, explosion.
 * A warhead goes through the same steps without a path finder, so it explodes as soon as its
 * waiting time is over. The trajectory is computed once at launch, and the index set during
 * waiting and flight has to stay in step with it. The damage itself is left to detonate.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import type { TrajectoryPoint, Unit } from "../../model/Unit";
import { ParabolaUniversalPathFinder } from "../../pathfinding/air/ParabolaUniversalPathFinder";
import { PathStatus } from "../../pathfinding/PathFinder";
import { detonate } from "./detonate";
import { nukeAffectedPlayers } from "./nukeAffectedPlayers";

/** One bomb or warhead, from its launch to the blast. */
export class NukeExecution implements Execution {
  private active = true;
  private nuke: Unit | null = null;
  private game!: Game;
  private speed = 0;
  private ticksWaited = 0;
  /** The tile of the silo. */
  private src: TileRef | null = null;
  /** Null for warheads, which appear at their target. */
  private pathFinder: ParabolaUniversalPathFinder | null = null;

  constructor(
    private readonly type: UnitType,
    private readonly player: Player,
    private readonly dst: TileRef,
    /** The ticks between the launch and the flight. */
    private readonly waitTicks = 0,
    private readonly rocketDirectionUp = true,
  ) {}

  init(game: Game): void {
    this.game = game;
    this.speed = game.config().defaultNukeSpeed();
    // The path finder stays null here, and both getTrajectory and fly rely on that to recognise a
    // bomb that doesn't travel.
    if (this.type === UnitType.MIRVWarhead) return;
    this.pathFinder = new ParabolaUniversalPathFinder(game, {
      increment: this.speed,
      directionUp: this.rocketDirectionUp,
    });
  }

  tick(): void {
    // The launch takes a tick of its own. With waitTicks at 2, the bomb is built in the first
    // tick, waits in the second and third, and moves in the fourth. The check for a destroyed bomb
    // comes before the waiting, so a bomb can also be lost while it is still at the silo.
    if (this.nuke === null) {
      this.launch();
    } else if (!this.nuke.isActive()) {
      verboseLog("Nuke destroyed before reaching target");
      this.active = false;
    } else if (this.ticksWaited < this.waitTicks) {
      this.nuke.setTrajectoryIndex(++this.ticksWaited);
    } else {
      this.fly(this.nuke);
    }
  }

  isActive(): boolean {
    return this.active;
  }

  /** The current owner of the target tile. */
  target(): Player | TerraNullius {
    return this.game.owner(this.dst);
  }

  getNuke(): Unit | null {
    return this.nuke;
  }

  private launch(): void {
    const { game, type, player, dst } = this;
    const src = player.canBuild(type, dst);
    if (src === false) {
      verboseLog("cannot build Nuke");
      this.active = false;
      return;
    }
    this.src = src;
    this.nuke = player.buildUnit(type, src, {
      targetTile: dst,
      trajectory: this.getTrajectory(src),
    });
    // Comes after the bomb is built, so a refused launch doesn't cost the player any alliance.
    if (type !== UnitType.MIRVWarhead) this.maybeBreakAlliances();
    const target = this.target();
    if (target.isPlayer()) {
      this.warn(target, this.nuke);
      game.stats().bombLaunch(player, type);
    }
    // The silo is found by its tile, since canBuild returns only that. If none of the player's
    // silos is there, nothing happens.
    const silo = player.units(UnitType.MissileSilo).find((unit) => unit.tile() === src);
    silo?.launch();
  }

  /**
   * Tells the owner of the target tile about atom and hydrogen bombs. Other types pass through
   * without a message.
   */
  private warn(target: Player, nuke: Unit): void {
    const warn = (message: string, type: MessageType) =>
      this.game.displayIncomingUnit(nuke.id(), message, type, target.id(), {
        name: this.player.name(),
      });
    if (this.type === UnitType.AtomBomb) {
      warn("events_display.atom_bomb_inbound", MessageType.NUKE_INBOUND);
    } else if (this.type === UnitType.HydrogenBomb) {
      warn("events_display.hydrogen_bomb_inbound", MessageType.HYDROGEN_BOMB_INBOUND);
    }
  }

  /** For players whom the blast will affect, the launch already counts as an attack. */
  private maybeBreakAlliances(): void {
    const { game, player } = this;
    const config = game.config();
    const affected = nukeAffectedPlayers({
      game,
      targetTile: this.dst,
      magnitude: config.nukeMagnitudes(this.type),
      threshold: config.nukeAllianceBreakThreshold(),
    });
    for (const request of player.incomingAllianceRequests()) {
      if (affected.has(request.requestor().smallID())) request.reject();
    }
    for (const smallID of affected) {
      const victim = game.playerBySmallID(smallID);
      // The blast may also cover the attacker's own land, which must not count as an attack on
      // themselves.
      if (!victim.isPlayer() || victim === player) continue;
      const request = player
        .outgoingAllianceRequests()
        .find((request) => request.recipient() === victim);
      // A pending request from the attacker is rejected instead of lowering the relation, and the
      // loop goes on with the next victim.
      if (request) {
        request.reject();
        continue;
      }
      const alliance = player.allianceWith(victim);
      if (alliance) player.breakAlliance(alliance);
      victim.updateRelation(player, -100);
    }
  }

  /** One point for every tick, also before the flight, because SAM launchers need the timing. */
  private getTrajectory(src: TileRef): TrajectoryPoint[] {
    const pointAt = (tile: TileRef) => ({ tile, targetable: this.isTargetable(tile, src) });
    // A warhead has a single point, the tile where it was built.
    if (this.pathFinder === null) return [pointAt(src)];
    // All waiting slots share one point object, so changing one would change them all. With
    // waitTicks at 2, indexes 0 and 1 are the silo and the path begins at index 2.
    const wait = new Array<TrajectoryPoint>(this.waitTicks).fill(pointAt(src));
    return [...wait, ...this.pathFinder.findPath(src, this.dst).map(pointAt)];
  }

  /** SAM missiles can only hit a bomb near the start or the end of its flight. */
  private isTargetable(tile: TileRef, src: TileRef): boolean {
    const { game } = this;
    const range = game.config().defaultNukeTargetableRange();
    return (
      game.euclideanDistSquared(tile, this.dst) < range * range ||
      game.euclideanDistSquared(tile, src) < range * range
    );
  }

  private fly(nuke: Unit): void {
    const { pathFinder, src } = this;
    if (src !== null && pathFinder !== null) {
      const step = pathFinder.next(src, this.dst, this.speed);
      if (step.status === PathStatus.NEXT) {
        nuke.setTargetable(this.isTargetable(nuke.tile(), src));
        nuke.move(step.node);
        // The path finder counts from the start of the path, but the trajectory begins with the
        // waiting points. After a wait of 2, path index 5 is trajectory index 7.
        nuke.setTrajectoryIndex(this.waitTicks + pathFinder.currentIndex());
        return;
      }
    }
    // Reached when the path finder has no next tile, and at once for a warhead.
    this.explode(nuke);
  }

  private explode(nuke: Unit): void {
    const { game, type, player, dst } = this;
    // The bomb is still active during the blast. It doesn't destroy itself, because detonate
    // leaves out nuke types.
    detonate(game, { type, launcher: player, target: dst });
    this.active = false;
    nuke.setReachedTarget();
    nuke.delete(false);
    game.stats().bombLand(player, type);
  }
}
