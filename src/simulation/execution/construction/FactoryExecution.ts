/*
 * Does its work in a single tick and then ends. It adds a station execution for the factory itself
 * and one for each structure found nearby that isn't a station yet.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { TrainStationExecution } from "../rail/TrainStationExecution";

/** Makes a new factory a train station, and also every city, port and factory in range. */
export class FactoryExecution implements Execution {
  private active = true;
  private game!: Game;

  constructor(private readonly factory: Unit) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(): void {
    const { game, factory } = this;
    this.active = false;
    // A factory that is already gone by this tick connects nothing.
    if (!factory.isActive()) return;
    const range = game.config().trainStationMaxRange();
    const types = [UnitType.City, UnitType.Port, UnitType.Factory];
    const structures = game.nearbyUnits(factory.tile(), range, types);
    game.addExecution(new TrainStationExecution(factory, true));
    for (const { unit } of structures) {
      // A city in range of two factories keeps the station it got from the first one.
      if (!unit.hasTrainStation()) game.addExecution(new TrainStationExecution(unit));
    }
  }

  isActive(): boolean {
    return this.active;
  }
}
