/*
 * Builds a warship in init and then runs it each tick: it heals, chooses a target, and either
 * chases a trade ship or patrols and fires. Hunting and patrolling share one path finder, and a
 * chase takes the place of the patrol step, so a tick holds only one of them. The current target
 * and destination are kept on the unit, not in this class. If init can't build the ship, isActive
 * stays false.
 */
import { UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { PathStatus } from "../../pathfinding/PathFinder";
import { WaterPathFinder } from "../../pathfinding/WaterPathFinder";
import { findTargetUnit } from "./findTargetUnit";
import { randomTile } from "./patrolDestination";
import { ShellExecution } from "./ShellExecution";

const HUNTING_STEPS_PER_TICK = 2;
const BOARDING_DISTANCE = 5;
/** In ticks. A search that finds no destination is slow, so the next one has to wait. */
const SEARCH_PAUSE = 10;

interface WarshipOrder {
  owner: Player;
  patrolTile: TileRef;
}

/** Patrols the sea around a tile, fires at hostile ships and captures trade ships. */
export class WarshipExecution implements Execution {
  private warship: Unit | null = null;
  private lastShellAttack = 0;
  private nextSearchTick = 0;
  /**
   * Weak, so that remembering a unit doesn't keep it in memory once nothing else refers to it.
   */
  private readonly alreadySentShell = new WeakSet<Unit>();
  private game!: Game;
  private pathFinder!: WaterPathFinder;
  private random!: SeededRandom;

  constructor(private readonly order: WarshipOrder) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    this.pathFinder = new WaterPathFinder(game);
    this.random = new SeededRandom(ticks);
    const { owner, patrolTile } = this.order;
    // An invalid tile gives false before canBuild is asked. Otherwise the result is the tile where
    // the ship is built, while patrolTile is handed to the unit separately.
    const port = game.isValidRef(patrolTile) && owner.canBuild(UnitType.Warship, patrolTile);
    if (port === false) {
      verboseLog(`Failed to spawn warship for ${owner.name()} at ${patrolTile}`);
      return;
    }
    this.warship = owner.buildUnit(UnitType.Warship, port, { patrolTile });
  }

  tick(ticks: number): void {
    const { game, warship } = this;
    if (warship === null) return;
    if (warship.owner().units(UnitType.Port).length > 0) warship.modifyHealth(1);

    const target = findTargetUnit(game, warship, (unit) => this.alreadySentShell.has(unit));
    // Also runs without a target, which clears the one from the tick before.
    warship.setTargetUnit(target);
    if (target?.type() === UnitType.TradeShip) {
      this.huntDownTradeShip(warship, target);
      return;
    }
    this.patrol(warship, ticks);
    if (target) this.shootTarget(warship, target, ticks);
  }

  isActive(): boolean {
    return this.warship?.isActive() ?? false;
  }

  private shootTarget(warship: Unit, target: Unit, ticks: number): void {
    // With a rate of 20, a shot at tick 100 allows the next at tick 121. Shots at transport ships
    // don't restart this pause, so another target can be fired at in the next tick.
    if (ticks - this.lastShellAttack <= this.game.config().warshipShellAttackRate()) return;
    if (target.type() !== UnitType.TransportShip) this.lastShellAttack = ticks;
    this.game.addExecution(new ShellExecution(warship, target));
    if (target.hasHealth()) return;
    // One shell destroys a unit without health.
    this.alreadySentShell.add(target);
    warship.setTargetUnit(undefined);
  }

  private huntDownTradeShip(warship: Unit, target: Unit): void {
    // A trade ship sails one tile per tick, so two steps let the warship gain on it.
    for (let i = 0; i < HUNTING_STEPS_PER_TICK; i++) {
      const step = this.pathFinder.next(warship.tile(), target.tile(), BOARDING_DISTANCE);
      if (step.status === PathStatus.NOT_FOUND) {
        verboseLog("path not found to target");
        return;
      }
      if (step.status === PathStatus.COMPLETE) {
        // TradeShipExecution notices the new owner when it next runs and then looks for a port of
        // that player.
        warship.owner().captureUnit(target);
        warship.setTargetUnit(undefined);
        warship.move(warship.tile());
        return;
      }
      warship.move(step.node);
    }
  }

  private patrol(warship: Unit, ticks: number): void {
    const destination = warship.targetTile() ?? this.chooseDestination(warship, ticks);
    if (destination === null) return;
    const step = this.pathFinder.next(warship.tile(), destination);
    if (step.status === PathStatus.NEXT) {
      // Stored only when a step was possible, so that the next patrol continues to the same tile.
      warship.setTargetTile(destination);
      warship.move(step.node);
      return;
    }
    // The warship has arrived or found no path. It chooses another destination in the next tick.
    warship.setTargetTile(undefined);
    if (step.status === PathStatus.COMPLETE) warship.move(step.node);
    else verboseLog("path not found to target");
  }

  private chooseDestination(warship: Unit, ticks: number): TileRef | null {
    if (ticks < this.nextSearchTick) return null;
    const { game, random } = this;
    const openSea = randomTile(game, warship, random);
    if (openSea !== null) return openSea;
    verboseLog(`Failed to find random tile for warship for ${warship.owner().name()}`);
    const nearShore = randomTile(game, warship, random, true);
    // If both searches fail at tick 50, the next one is made at tick 60. Until then the ship
    // doesn't patrol, but tick still looks for targets.
    if (nearShore === null) this.nextSearchTick = ticks + SEARCH_PAUSE;
    return nearShore;
  }
}
