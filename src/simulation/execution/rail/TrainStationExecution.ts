import { UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { RailNetworkImpl } from "./RailNetworkImpl";
import { TrainExecution } from "./TrainExecution";
import type { TrainStationImpl } from "./TrainStationImpl";

const SPAWN_COOLDOWN = 10;

/** Makes a structure a train station. With `spawnTrains`, the station also sends trains. */
export class TrainStationExecution implements Execution {
  private active = true;
  private game!: Game;
  private random!: SeededRandom;
  private station: TrainStationImpl | null = null;
  private lastSpawnTick = 0;

  /** Marks the unit as a station at once, so that it can't get a second one. */
  constructor(
    private readonly unit: Unit,
    private readonly spawnTrains = false,
  ) {
    unit.setTrainStation(true);
  }

  init(game: Game): void {
    this.game = game;
    this.random = new SeededRandom(game.ticks());
  }

  tick(ticks: number): void {
    if (!this.unit.isActive()) {
      this.active = false;
      return;
    }
    this.station ??= this.game.singleton(RailNetworkImpl).connectStation(this.unit);
    if (!this.spawnTrains) this.active = false;
    else if (ticks >= this.lastSpawnTick + SPAWN_COOLDOWN) this.trySpawnTrain(this.station, ticks);
  }

  isActive(): boolean {
    return this.active;
  }

  private trySpawnTrain(station: TrainStationImpl, ticks: number): void {
    const owner = this.unit.owner();
    const cluster = station.getCluster();
    if (!cluster?.hasAnyTradeDestination(owner) || !this.shouldSpawnTrain(owner)) return;
    const destination = cluster.randomTradeDestination(owner, this.random);
    if (destination === null || destination === station) return;
    this.game.addExecution(new TrainExecution(owner, station, destination));
    this.lastSpawnTick = ticks;
  }

  /** Each level of the station has a chance. The more factories the owner has, the lower it is. */
  private shouldSpawnTrain(owner: Player): boolean {
    const rate = this.game.config().trainSpawnRate(owner.unitCount(UnitType.Factory));
    for (let level = 0; level < this.unit.level(); level++) {
      if (this.random.chance(rate)) return true;
    }
    return false;
  }
}
