import type { SpawnArea } from "../../../protocol/match/terrain";
import { stringHash } from "../../../protocol/textHash";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { areaContains, circleFilter } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { PlayerInfo } from "../../model/PlayerInfo";
import { PlayerExecution } from "./PlayerExecution";

const SPAWN_RADIUS = 4;
const MAX_CANDIDATES = 1000;

export interface Spawn {
  center: TileRef;
  /** The land that the player begins with. */
  tiles: Uint32Array;
}

export type SpawnRefusal =
  "spawn_phase_ended" | "out_of_team_area" | "invalid_footprint" | "auto_placement_exhausted";

export type SpawnPlacement = { ok: true; spawn: Spawn } | { ok: false; reason: SpawnRefusal };

/** Where a player would begin: at the chosen tile, or at a random spot with room around it. */
export function findSpawnPlacement(
  game: Game,
  gameID: string,
  info: PlayerInfo,
  chosen?: TileRef,
): SpawnPlacement {
  if (!game.inSpawnPhase()) return refused("spawn_phase_ended");
  const team = game.hasPlayer(info.id) ? game.player(info.id).team() : null;
  const area = game.teamSpawnArea(team);
  return chosen === undefined
    ? randomPlacement(game, gameID, info, area)
    : chosenPlacement(game, chosen, area);
}

function chosenPlacement(game: Game, chosen: TileRef, area?: SpawnArea): SpawnPlacement {
  const onMap = game.isValidRef(chosen);
  if (area && !(onMap && areaContains(area, game.cell(chosen)))) return refused("out_of_team_area");
  const tiles = onMap ? spawnFootprint(game, chosen, false) : null;
  if (tiles === null || tiles.length === 0) return refused("invalid_footprint");
  return { ok: true, spawn: { center: chosen, tiles } };
}

function randomPlacement(
  game: Game,
  gameID: string,
  info: PlayerInfo,
  area: SpawnArea = { x: 0, y: 0, width: game.width(), height: game.height() },
): SpawnPlacement {
  const random = new SeededRandom(stringHash(info.id) + stringHash(gameID));
  const map = game.map();
  const minDistance = game.config().minDistanceBetweenPlayers();
  const takenSpots = spawnTilesOfOthers(game, info);
  const hasRoom = (tile: TileRef) =>
    takenSpots.every((spot) => map.manhattanDist(spot, tile) >= minDistance);

  for (let candidate = 0; candidate < MAX_CANDIDATES; candidate++) {
    const x = random.nextInt(area.x, area.x + area.width);
    const y = random.nextInt(area.y, area.y + area.height);
    const center = map.ref(x, y);
    if (!map.isLand(center) || map.hasOwner(center) || map.isBorder(center)) continue;
    if (!hasRoom(center)) continue;
    const tiles = spawnFootprint(game, center, true);
    if (tiles !== null) return { ok: true, spawn: { center, tiles } };
  }
  return refused("auto_placement_exhausted");
}

function spawnTilesOfOthers(game: Game, info: PlayerInfo): TileRef[] {
  const spots: TileRef[] = [];
  for (const player of game.allPlayers()) {
    const spot = player.spawnTile();
    if (spot !== undefined && player.id() !== info.id) spots.push(spot);
  }
  return spots;
}

/** The free land of the disc around a tile; null if the whole disc is wanted and not free. */
function spawnFootprint(game: Game, center: TileRef, wholeDisc: boolean): Uint32Array | null {
  const inDisc = circleFilter(center, SPAWN_RADIUS, true);
  const isFree = (tile: TileRef) => game.isLand(tile) && !game.hasOwner(tile);
  if (!wholeDisc) return game.bfs(center, inDisc).toArray().filter(isFree);
  // Most spots won't do: the first tile that is not free ends the search.
  let fits = true;
  const disc = game.bfs(center, (map, tile) => {
    if (!fits || !inDisc(map, tile)) return false;
    fits = isFree(tile);
    return fits;
  });
  return fits ? disc.toArray() : null;
}

/** Settles a player, or moves a settled one: the land of before is given up. */
export function applySpawn(game: Game, player: Player, spawn: Spawn): void {
  for (const tile of player.tiles()) player.relinquish(tile);
  for (const tile of spawn.tiles) player.conquer(tile);
  if (!player.hasSpawned()) game.addExecution(new PlayerExecution(player));
  player.setSpawnTile(spawn.center);
}

function refused(reason: SpawnRefusal): SpawnPlacement {
  return { ok: false, reason };
}
