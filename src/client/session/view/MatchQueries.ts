import type { TileRef } from "../../../protocol/match/terrain";
import type {
  BuildableUnit,
  PlayerActions,
  PlayerProfile,
} from "../../../protocol/match/workerMessages";
import type { UnitType } from "../../../protocol/vocabulary";
import type { Cell } from "../../../simulation/board/Cell";

/**
 * Questions that only the simulation can answer. The answer may be about a later tick than the page
 * shows. If a query fails, its promise never resolves.
 */
export interface MatchQueries {
  playerInteraction(
    playerID: string,
    x?: number,
    y?: number,
    units?: readonly UnitType[] | null,
  ): Promise<PlayerActions>;
  playerBuildables(
    playerID: string,
    x?: number,
    y?: number,
    units?: readonly UnitType[],
  ): Promise<BuildableUnit[]>;
  /** `playerID` is a small id. */
  playerProfile(playerID: number): Promise<PlayerProfile>;
  playerBorderTiles(playerID: string): Promise<{ borderTiles: ReadonlySet<TileRef> }>;
  attackAveragePosition(playerID: number, attackID: string): Promise<Cell | null>;
  transportShipSpawn(playerID: string, targetTile: TileRef): Promise<TileRef | false>;
}
