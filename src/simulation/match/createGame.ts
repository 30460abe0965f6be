import type { TeamSpawnAreas } from "../../protocol/match/terrain";
import type { GameMap } from "../board/GameMap";
import { RailNetworkImpl } from "../execution/rail/RailNetworkImpl";
import type { Game } from "../model/Game";
import type { Nation, PlayerInfo } from "../model/PlayerInfo";
import { WaterManager } from "../pathfinding/water/WaterManager";
import type { Config } from "../rules/Config";
import { GameImpl } from "../state/GameImpl";
import { StatsImpl } from "../state/StatsImpl";

export interface MatchSetup {
  humans: readonly PlayerInfo[];
  nations: readonly Nation[];
  map: GameMap;
  /** Has half the width and height of `map`. */
  miniMap: GameMap;
  config: Config;
  teamSpawnAreas?: TeamSpawnAreas;
}

/** Creates the state of a match, with its rail network and its water navigation. */
export function createGame(setup: MatchSetup): Game {
  return new GameImpl({
    ...setup,
    stats: new StatsImpl(),
    createRailNetwork: (game) => game.singleton(RailNetworkImpl),
    createWaters: (map, miniMap, disableNavMesh) => new WaterManager(map, miniMap, disableNavMesh),
  });
}
