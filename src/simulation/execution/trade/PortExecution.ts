/*
 * Drives one port tick by tick: it looks for a nearby factory until the port has a train station,
 * and every tenth tick it may send out a trade ship. A check that passes its random draw picks one
 * entry of tradingPorts and adds a TradeShipExecution, which handles the voyage from then on. init
 * must run before tick, since it sets the fields that tick reads.
 */
import { UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import { TradeChanges } from "../../model/TradeChanges";
import type { Unit } from "../../model/Unit";
import { TrainStationExecution } from "../rail/TrainStationExecution";
import { TradeShipExecution } from "./TradeShipExecution";
import { tradingPorts } from "./tradingPorts";

const CHECK_INTERVAL = 10;

/** Sends trade ships. Also makes the port a train station once a factory is in range. */
export class PortExecution implements Execution {
  private game!: Game;
  private random!: SeededRandom;
  private tradeChanges!: TradeChanges;
  /** `tradeChanges.count` when the last search found no factory in range. */
  private countWithoutFactory = -1;
  private checkOffset = 0;
  private tradeShipSpawnRejections = 0;

  constructor(private readonly port: Unit) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    this.tradeChanges = game.singleton(TradeChanges);
    this.random = new SeededRandom(ticks);
    this.checkOffset = ticks % CHECK_INTERVAL;
  }

  tick(ticks: number): void {
    const { game, port } = this;
    if (port.isUnderConstruction()) return;
    if (!port.hasTrainStation()) this.createStation();
    // With init at tick 13 the offset is 3, so the checks fall on ticks 17, 27 and so on. The
    // interval is tested first, so the random draws and the rejection count change only on those
    // ticks.
    if ((ticks + this.checkOffset) % CHECK_INTERVAL !== 0 || !this.shouldSpawnTradeShip()) return;
    const destinations = tradingPorts(game, port);
    if (destinations.length === 0) return;
    const destination = this.random.randElement(destinations);
    game.addExecution(new TradeShipExecution(port.owner(), port, destination));
  }

  isActive(): boolean {
    return this.port.isActive();
  }

  private createStation(): void {
    const { game, port, tradeChanges } = this;
    // Skips the range search while the counter stands still after a failed search. A search that
    // finds a factory stores nothing.
    if (this.countWithoutFactory === tradeChanges.count) return;
    const range = game.config().trainStationMaxRange();
    if (game.hasUnitNearby(port.tile(), range, UnitType.Factory)) {
      game.addExecution(new TrainStationExecution(port));
    } else {
      this.countWithoutFactory = tradeChanges.count;
    }
  }

  /** Each level of the port has a chance. Each failure makes the next chance better. */
  private shouldSpawnTradeShip(): boolean {
    const { game, port, random } = this;
    // The rate is read once, so rejections counted in the loop first matter at the next check. A
    // level 3 port draws up to three times, but the first success ends the loop with one ship.
    const rate = game
      .config()
      .tradeShipSpawnRate(this.tradeShipSpawnRejections, game.unitCount(UnitType.TradeShip));
    for (let level = 0; level < port.level(); level++) {
      if (random.chance(rate)) {
        this.tradeShipSpawnRejections = 0;
        return true;
      }
      this.tradeShipSpawnRejections++;
    }
    return false;
  }
}
