import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { PathFinder, TilePathFinder } from "../../pathfinding/PathFinder";
import { PathFinding } from "../../pathfinding/PathFinding";
import { RailReach } from "../../pathfinding/rail/RailReach";
import type { StationManager } from "./StationManager";
import type { TrainStationImpl } from "./TrainStationImpl";

/**
 * Creates its path finders at the first search, because the railway is created before its game is
 * complete.
 */
export class RailPathFinderService {
  private tileFinder: TilePathFinder | null = null;
  private stationFinder: PathFinder<TrainStationImpl> | null = null;
  private reach: RailReach | null = null;

  constructor(
    private readonly game: Game,
    private readonly stations: StationManager,
  ) {}

  /** Returns an empty path if no path is short enough for a railroad. */
  findTilePath(from: TileRef, to: TileRef): TileRef[] {
    const { game } = this;
    this.reach ??= new RailReach(game, game.config().railroadMaxSize());
    if (!this.reach.covers(from, to)) return [];
    this.tileFinder ??= PathFinding.Rail(game);
    const path = this.tileFinder.findPath(from, to);
    return path && path.length < game.config().railroadMaxSize() ? [...path] : [];
  }

  findStationsPath(from: TrainStationImpl, to: TrainStationImpl): TrainStationImpl[] {
    this.stationFinder ??= PathFinding.Stations(this.game, this.stations);
    return this.stationFinder.findPath(from, to) ?? [];
  }
}
