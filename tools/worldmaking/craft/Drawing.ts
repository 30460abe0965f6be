import type { ManifestNation, TeamSpawnAreas } from "../../../src/protocol/match/terrain";
import type { World } from "./World";

/** The contents of a map's source files. */
export interface Drawing {
  world: World;
  nations: readonly ManifestNation[];
  /** For each number of teams, the part of the map in which each team starts. */
  teamGameSpawnAreas?: TeamSpawnAreas;
}
