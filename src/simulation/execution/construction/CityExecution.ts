import { UnitType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { TrainStationExecution } from "../rail/TrainStationExecution";

/** Makes a new city a train station if a factory is in range. Later factories do so themselves. */
export class CityExecution implements Execution {
  private active = true;
  private game!: Game;

  constructor(private readonly city: Unit) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(): void {
    const { game, city } = this;
    this.active = false;
    if (!city.isActive() || city.hasTrainStation()) return;
    const range = game.config().trainStationMaxRange();
    if (game.hasUnitNearby(city.tile(), range, UnitType.Factory)) {
      game.addExecution(new TrainStationExecution(city));
    }
  }

  isActive(): boolean {
    return this.active;
  }
}
