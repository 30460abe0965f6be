import { MessageType } from "../../../protocol/vocabulary";
import { formatTroops } from "../../basics/formatNumber";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import type { Unit } from "../../model/Unit";
import { PathStatus } from "../../pathfinding/PathFinder";
import { ShipMotionPlan } from "../../pathfinding/ShipMotionPlan";
import type { WaterPathFinder } from "../../pathfinding/WaterPathFinder";
import { AttackExecution } from "../attack/AttackExecution";

/** The share of the troops that is lost when a boat returns without a fight. */
const RETURN_LOSS = 0.25;

/** The voyage of a transport ship, from its start to the landing of its troops. */
export class Invasion {
  private homeShore: TileRef | null = null;
  private readonly route: ShipMotionPlan;

  constructor(
    private readonly game: Game,
    private readonly boat: Unit,
    /** The troops attack this player, even if the landing tile has another owner by then. */
    private readonly target: Player | TerraNullius,
    private destination: TileRef,
    private readonly pathFinder: WaterPathFinder,
  ) {
    this.route = new ShipMotionPlan(game, boat, pathFinder);
    this.route.follow(destination);
  }

  /** The boat's current owner. Boats can be captured. */
  attacker(): Player {
    return this.boat.owner();
  }

  /** Moves the boat by one tile. Returns whether the boat is still at sea. */
  sail(): boolean {
    const { game, boat } = this;
    if (!boat.isActive()) return false;
    if (game.isWater(this.destination)) {
      boat.orderBoatRetreat();
      this.homeShore = null;
    }
    if (boat.retreating() && this.homeShore === null && !this.turnHome()) return false;

    const step = this.pathFinder.next(boat.tile(), this.destination);
    switch (step.status) {
      case PathStatus.NEXT:
        boat.move(step.node);
        this.route.follow(this.destination);
        return true;
      case PathStatus.COMPLETE:
        this.arrive();
        return false;
      case PathStatus.NOT_FOUND:
        console.warn(this.describeLostRoute());
        this.removeBoat(boat.troops());
        return false;
    }
  }

  private turnHome(): boolean {
    const { boat } = this;
    const shore = this.attacker().bestTransportShipSpawn(boat.tile());
    if (shore === false) {
      console.warn("TransportShipExecution: retreating but no retreat destination found");
      this.removeBoat(boat.troops());
      return false;
    }
    this.homeShore = shore;
    this.destination = shore;
    boat.setTargetTile(shore);
    return true;
  }

  private arrive(): void {
    const { game, boat, target, destination } = this;
    const attacker = this.attacker();
    const troops = boat.troops();
    // The target may have taken over the nation that sent the boat.
    const isAgainstItself = target === attacker;

    if (game.owner(destination) === attacker) {
      const lost = isAgainstItself ? 0 : troops * RETURN_LOSS;
      this.removeBoat(troops - lost);
      game.stats().boatArriveTroops(attacker);
      if (lost > 0) this.reportLoss(lost);
      return;
    }
    attacker.conquer(destination);
    if (isAgainstItself || (target.isPlayer() && attacker.isFriendly(target))) {
      this.removeBoat(troops);
    } else {
      game.addExecution(new AttackExecution(troops, attacker, target.id(), destination, false));
      this.removeBoat(0);
    }
    game.stats().boatArriveTroops(attacker);
  }

  private removeBoat(returningTroops: number): void {
    this.attacker().addTroops(returningTroops);
    this.boat.delete(false);
  }

  private reportLoss(lost: number): void {
    this.game.displayMessage(
      "events_display.attack_cancelled_retreat",
      MessageType.ATTACK_CANCELLED,
      this.attacker().id(),
      undefined,
      { troops: formatTroops(lost) },
    );
  }

  private describeLostRoute(): string {
    const { game, boat, target, destination } = this;
    const place = (tile: TileRef) => `${game.x(tile)},${game.y(tile)}`;
    const route = `from ${place(boat.tile())} to ${place(destination)}`;
    return `transport ship path not found ${route}, ${this.attacker().id()} against ${target.id()}`;
  }
}
