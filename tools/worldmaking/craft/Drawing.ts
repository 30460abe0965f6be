import type { ManifestNation, TeamSpawnAreas } from "../../../src/protocol/match/terrain";
import type { World } from "./World";

/** All that the source of a map holds. */
export interface Drawing {
  world: World;
  nations: readonly ManifestNation[];
  /** For each number of teams, the part of the map that each team starts in. */
  teamGameSpawnAreas?: TeamSpawnAreas;
}
