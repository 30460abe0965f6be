/*
 * Builds a trade ship on the first tick, moves it one tile per tick towards its destination and
 * pays out when it arrives. Whether the voyage may go on is checked again only when the shared
 * TradeChanges counter or the ship's owner has changed; that check also refreshes the destination
 * tile used for sailing and payment. A capture is remembered for the rest of the voyage and
 * decides who is paid. A voyage finishes through end, unless the launch failed or the ship is
 * already gone.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../basics/formatNumber";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { TradeChanges } from "../../model/TradeChanges";
import type { Unit } from "../../model/Unit";
import { PathStatus } from "../../pathfinding/PathFinder";
import { ShipMotionPlan } from "../../pathfinding/ShipMotionPlan";
import { portsInReach } from "../../pathfinding/transportRoutes";
import { ReplanDelays, WaterPathFinder } from "../../pathfinding/WaterPathFinder";

/**
 * Having its own class gives trade ships a singleton of their own, apart from one made for
 * ReplanDelays itself.
 */
class TradeShipReplanDelays extends ReplanDelays {}

/** Sails a trade ship between two ports. Pays both owners, or the player who captured the ship. */
export class TradeShipExecution implements Execution {
  private active = true;
  private tradeShip: Unit | null = null;
  private wasCaptured = false;
  private tilesTraveled = 0;
  private destinationTile!: TileRef;
  private route: ShipMotionPlan | null = null;
  private tradeChanges!: TradeChanges;
  /** `tradeChanges.count` and the ship's owner at the last check of the destination. */
  private checkedCount = -1;
  private checkedOwner: Player | null = null;
  private game!: Game;
  private pathFinder!: WaterPathFinder;

  constructor(
    private readonly origOwner: Player,
    private readonly srcPort: Unit,
    private destination: Unit,
  ) {}

  init(game: Game): void {
    this.game = game;
    this.tradeChanges = game.singleton(TradeChanges);
    this.pathFinder = new WaterPathFinder(game, game.singleton(TradeShipReplanDelays).next());
  }

  tick(ticks: number): void {
    this.tradeShip ??= this.launch(ticks);
    const ship = this.tradeShip;
    // Covers a failed launch, where ship is null, as well as a ship that something else removed.
    // Neither brings any gold.
    if (!ship?.isActive()) {
      this.active = false;
      return;
    }
    const owner = ship.owner();
    // The null owner stored at the start makes the first tick with a ship run this check.
    if (this.checkedCount !== this.tradeChanges.count || this.checkedOwner !== owner) {
      // Not set back to false later: a ship retaken by its first owner still counts as captured,
      // so that owner alone is paid.
      if (owner !== this.origOwner) this.wasCaptured = true;
      if (!this.hasDestination(ship)) {
        this.end(ship);
        return;
      }
      // Read after hasDestination, which may have replaced the destination.
      this.destinationTile = this.destination.tile();
      this.checkedCount = this.tradeChanges.count;
      this.checkedOwner = owner;
    }
    if (ship.tile() === this.destinationTile) this.complete(ship);
    else this.sail(ship);
  }

  isActive(): boolean {
    return this.active;
  }

  private launch(ticks: number): Unit | null {
    const { game, origOwner, destination } = this;
    const tile = origOwner.canBuild(UnitType.TradeShip, this.srcPort.tile());
    if (tile === false) {
      console.warn("cannot build trade ship");
      return null;
    }
    const ship = origOwner.buildUnit(UnitType.TradeShip, tile, {
      targetUnit: destination,
      lastSetSafeFromPirates: ticks,
    });
    game.stats().boatSendTrade(origOwner);
    return ship;
  }

  /** Whether the ship can still trade. Sends a captured ship to a port of its new owner. */
  private hasDestination(ship: Unit): boolean {
    const { destination } = this;
    const owner = ship.owner();
    // Both ports are compared by their present owners, so the voyage also ends when one player
    // takes over the other's port.
    if (!this.wasCaptured) {
      const isAbroad = destination.owner() !== this.srcPort.owner();
      return isAbroad && destination.isActive() && owner.canTrade(destination.owner());
    }
    if (destination.isActive() && destination.owner() === owner) return true;

    // The list is ordered nearest first, so its first entry is the closest port in reach. An empty
    // list leaves the ship without a destination, and tick then removes it.
    const [port] = portsInReach(this.game, ship.tile(), owner.units(UnitType.Port));
    if (port === undefined) return false;
    this.destination = port;
    ship.setTargetUnit(port);
    ship.touch();
    return true;
  }

  private sail(ship: Unit): void {
    const { game } = this;
    const step = this.pathFinder.next(ship.tile(), this.destinationTile);
    switch (step.status) {
      case PathStatus.NEXT:
        ship.move(step.node);
        // The count runs on through a capture or a change of destination, so the pay is based on
        // the whole voyage.
        this.tilesTraveled++;
        // Made once, after the first move, and then told the destination on every step, so that it
        // can follow a changed one.
        this.route ??= new ShipMotionPlan(game, ship, this.pathFinder);
        this.route.follow(this.destinationTile);
        if (this.route.isAtShore()) ship.setSafeFromPirates();
        break;
      case PathStatus.COMPLETE:
        this.complete(ship);
        break;
      case PathStatus.NOT_FOUND:
        console.warn("captured trade ship cannot find route");
        this.end(ship);
        break;
    }
  }

  private complete(ship: Unit): void {
    const gold = this.game.config().tradeShipGold(this.tilesTraveled);
    if (this.wasCaptured) this.payPirate(ship.owner(), gold);
    else this.payPorts(this.srcPort.owner(), this.destination.owner(), gold);
    this.end(ship);
  }

  private payPirate(pirate: Player, gold: bigint): void {
    const { game, origOwner } = this;
    pirate.addGold(gold, this.destinationTile);
    game.displayMessage(
      "events_display.received_gold_from_captured_ship",
      MessageType.CAPTURED_ENEMY_UNIT,
      pirate.id(),
      gold,
      { gold: formatNumber(gold), name: origOwner.displayName() },
    );
    game.stats().boatCapturedTrade(pirate, gold);
  }

  /** Both players get the full amount. */
  private payPorts(source: Player, destination: Player, gold: bigint): void {
    source.addGold(gold);
    destination.addGold(gold, this.destinationTile);
    this.announceTrade(destination, source, gold);
    this.announceTrade(source, destination, gold);
    this.game.stats().boatArriveTrade(source, destination, gold);
  }

  private announceTrade(player: Player, partner: Player, gold: bigint): void {
    this.game.displayMessage(
      "events_display.received_gold_from_trade",
      MessageType.RECEIVED_GOLD_FROM_TRADE,
      player.id(),
      gold,
      { gold: formatNumber(gold), name: partner.displayName() },
    );
  }

  private end(ship: Unit): void {
    this.active = false;
    ship.delete(false);
  }
}
