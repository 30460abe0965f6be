import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { TrainStation } from "../model/Rail";
import { AirPathFinder } from "./air/AirPathFinder";
import type { PathStepper } from "./PathFinder";
import { PathFinderBuilder } from "./PathFinderBuilder";
import { AStarRail } from "./rail/AStarRail";
import { AStarStations, type StationRegister } from "./rail/AStarStations";
import { tileStepperConfig } from "./tileStepperConfig";
import { MiniMapTransformer } from "./transformers/MiniMapTransformer";
import { WaterPathFinder } from "./WaterPathFinder";

/** A new finder for each way to travel. */
export const PathFinding = {
  Water(game: Game): PathStepper<TileRef> {
    return new WaterPathFinder(game);
  },

  /** Holds arrays as large as the mini map: keep it, where paths are asked for often. */
  Rail(game: Game): PathStepper<TileRef> {
    return PathFinderBuilder.create<TileRef>(new AStarRail(game.miniMap()))
      .wrap((inner) => new MiniMapTransformer(inner, game.map(), game.miniMap()))
      .buildWithStepper(tileStepperConfig(game));
  },

  Stations<Station extends TrainStation>(
    game: Game,
    stations: StationRegister<Station>,
  ): PathStepper<Station> {
    return PathFinderBuilder.create<Station>(
      new AStarStations(game.map(), stations),
    ).buildWithStepper({
      equals: (a, b) => a.id === b.id,
      distance: (a, b) => game.manhattanDist(a.tile(), b.tile()),
    });
  },

  Air(game: Game): PathStepper<TileRef> {
    return PathFinderBuilder.create<TileRef>(new AirPathFinder(game)).buildWithStepper({
      equals: (a, b) => a === b,
    });
  },
};
