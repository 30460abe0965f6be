import type { Nation } from "./nations";
import type { World } from "./World";

export interface SpawnArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** All that the source of a map holds. */
export interface Drawing {
  world: World;
  nations: Nation[];
  /** For each number of teams, the part of the map that each team starts in. */
  teamGameSpawnAreas?: Record<string, SpawnArea[]>;
}
