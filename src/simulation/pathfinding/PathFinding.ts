import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { TrainStation } from "../model/Rail";
import { AirPathFinder } from "./air/AirPathFinder";
import type { PathFinder, PathStepper, TilePathFinder } from "./PathFinder";
import { PathFinderBuilder } from "./PathFinderBuilder";
import { AStarRail } from "./rail/AStarRail";
import { AStarStations, type StationRegister } from "./rail/AStarStations";
import { SteppingPathFinder } from "./SteppingPathFinder";
import { MiniMapTransformer } from "./transformers/MiniMapTransformer";

/** Creates path finders for all units except ships, which use `WaterPathFinder`. */
export const PathFinding = {
  /** Needs much memory, because its arrays have the size of the mini map: reuse the finder. */
  Rail(game: Game): TilePathFinder {
    return PathFinderBuilder.create<TileRef>(new AStarRail(game.miniMap()))
      .wrap((inner) => new MiniMapTransformer(inner, game.map(), game.miniMap()))
      .build();
  },

  Stations<Station extends TrainStation>(
    game: Game,
    stations: StationRegister<Station>,
  ): PathFinder<Station> {
    return PathFinderBuilder.create<Station>(new AStarStations(game.map(), stations)).build();
  },

  Air(game: Game): PathStepper {
    return new SteppingPathFinder(new AirPathFinder(game), game);
  },
};
