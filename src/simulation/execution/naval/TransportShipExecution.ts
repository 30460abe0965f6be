/*
 * Launches a transport ship in `init` and then moves it by one step per tick until its voyage
 * ends. `launch` checks the order, picks the landing and starting shores, builds the boat and
 * hands it to an `Invasion`, which controls everything after that. A refused launch leaves no
 * invasion, so the execution is inactive right after `init`.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { formatTroops } from "../../basics/formatNumber";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import type { Unit } from "../../model/Unit";
import { targetTransportTile } from "../../pathfinding/transportRoutes";
import { ReplanDelays, WaterPathFinder } from "../../pathfinding/WaterPathFinder";
import { Invasion } from "./Invasion";

/**
 * Has no members of its own, but gives boats a class under which `game.singleton` keeps their
 * shared delays.
 */
class BoatReplanDelays extends ReplanDelays {}

/** Carries troops over the water to another shore, where they attack. */
export class TransportShipExecution implements Execution {
  private active = true;
  private invasion: Invasion | null = null;

  constructor(
    private readonly attacker: Player,
    /** The tile that the player chose. The boat lands on a shore near it. */
    private readonly ref: TileRef,
    /** Null lets the rules choose the number. */
    private readonly troops: number | null,
  ) {}

  init(game: Game): void {
    this.invasion = this.launch(game);
    this.active = this.invasion !== null;
  }

  tick(): void {
    this.active = this.invasion?.sail() ?? false;
  }

  isActive(): boolean {
    return this.active;
  }

  private launch(game: Game): Invasion | null {
    const { attacker, ref } = this;
    // Comes first, because the lines below look up the tile's owner.
    if (!game.isValidRef(ref)) {
      console.warn(`TransportShipExecution: ref ${ref} not valid`);
      return null;
    }
    // Fixed at launch. The troops attack this player even if the tile changes hands during the
    // voyage.
    const target = game.owner(ref);
    // Taking a delay advances the shared sequence, even if the launch is refused below. Moving
    // this line behind a check would change the delays of later boats.
    const pathFinder = new WaterPathFinder(game, game.singleton(BoatReplanDelays).next());
    if (!this.mayLaunch(game, target)) return null;

    const wanted = this.troops ?? game.config().boatAttackAmount(attacker);
    const troops = Math.floor(Math.min(wanted, attacker.troops()));
    // Written as a negation so that NaN is refused too, since `NaN < 1` would be false. A wish for
    // 0.9999 troops is rounded down to 0 and also fails.
    if (!(troops >= 1)) {
      console.warn(`cannot send ship with ${wanted} troops`);
      return null;
    }
    const destination = targetTransportTile(game, ref);
    if (destination === null) {
      console.warn(`${attacker} cannot send ship to ${nameOf(target)}, cannot find target tile`);
      return null;
    }
    const start = attacker.canBuild(UnitType.TransportShip, destination);
    // Compared with `false` and not tested for truth, because a tile is a number and 0 is a tile
    // as well.
    if (start === false) {
      console.warn(`${attacker} cannot send ship to ${nameOf(target)}, cannot find start tile`);
      return null;
    }
    // Building the boat also takes the troops from the attacker, so all checks must come before
    // it.
    const boat = attacker.buildUnit(UnitType.TransportShip, start, {
      troops,
      targetTile: destination,
    });
    if (target.isPlayer()) warn(game, target, boat);
    game.stats().boatSendTroops(attacker);
    return new Invasion(game, boat, target, destination, pathFinder);
  }

  private mayLaunch(game: Game, target: Player | TerraNullius): boolean {
    const { attacker } = this;
    const max = game.config().boatMaxNumber();
    // A player at the limit gets a message. A target that can't be attacked is refused without
    // one.
    if (attacker.unitCount(UnitType.TransportShip) >= max) {
      game.displayMessage(
        "events_display.no_boats_available",
        MessageType.ATTACK_FAILED,
        attacker.id(),
        undefined,
        { max },
      );
      return false;
    }
    return !target.isPlayer() || attacker.canAttackPlayer(target);
  }
}

function warn(game: Game, target: Player, boat: Unit): void {
  game.displayIncomingUnit(
    boat.id(),
    "events_display.naval_invasion_inbound",
    MessageType.NAVAL_INVASION_INBOUND,
    target.id(),
    { name: boat.owner().displayName(), troops: formatTroops(boat.troops()) },
  );
}

function nameOf(target: Player | TerraNullius): string {
  return target.isPlayer() ? target.toString() : "unowned land";
}
