import { UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { TradeNews } from "../../state/player/TradeNews";
import { TrainStationExecution } from "../rail/TrainStationExecution";
import { TradeShipExecution } from "./TradeShipExecution";
import { tradingPorts } from "./tradingPorts";

const CHECK_INTERVAL = 10;

/** Sends trade ships from a finished port, and joins it to the railway. */
export class PortExecution implements Execution {
  private game!: Game;
  private random!: SeededRandom;
  private news!: TradeNews;
  /** How much news there was when no factory stood near. */
  private newsHeard = -1;
  private checkOffset = 0;
  private tradeShipSpawnRejections = 0;

  constructor(private readonly port: Unit) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    this.news = game.companion(TradeNews);
    this.random = new SeededRandom(ticks);
    this.checkOffset = ticks % CHECK_INTERVAL;
  }

  tick(ticks: number): void {
    const { game, port } = this;
    if (port.isUnderConstruction()) return;
    if (!port.hasTrainStation()) this.createStation();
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
    const { game, port, news } = this;
    if (this.newsHeard === news.count) return;
    const range = game.config().trainStationMaxRange();
    if (game.hasUnitNearby(port.tile(), range, UnitType.Factory)) {
      game.addExecution(new TrainStationExecution(port));
    } else {
      this.newsHeard = news.count;
    }
  }

  /** Every level of the port has a chance, and every failure makes the next one better. */
  private shouldSpawnTradeShip(): boolean {
    const { game, port, random } = this;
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
