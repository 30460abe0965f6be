import type { SpawnArea } from "../../../protocol/match/terrain";
import { stringHash } from "../../../protocol/textHash";
import { PlayerType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { GameMap, type TileRef } from "../../board/GameMap";
import { areaContains, circleFilter } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { PlayerInfo } from "../../model/PlayerInfo";
import { PlayerExecution } from "./PlayerExecution";
import { SpawnGrid } from "./SpawnGrid";

const SPAWN_RADIUS = 4;
const MAX_CANDIDATES = 1000;

const discSteps = stepsFromCenter();

export interface Spawn {
  center: TileRef;
  /** The land that the player begins with. */
  tiles: readonly TileRef[];
}

export type SpawnRefusal =
  "spawn_phase_ended" | "out_of_team_area" | "invalid_footprint" | "auto_placement_exhausted";

export type SpawnPlacement = { ok: true; spawn: Spawn } | { ok: false; reason: SpawnRefusal };

/**
 * Finds a spawn at the chosen tile, or at a random tile far from other players. If none is left,
 * humans spawn close to other players, and computer players don't spawn.
 */
export function findSpawnPlacement(
  game: Game,
  gameID: string,
  info: PlayerInfo,
  chosen?: TileRef,
): SpawnPlacement {
  if (!game.inSpawnPhase()) return refused("spawn_phase_ended");
  const player = game.hasPlayer(info.id) ? game.player(info.id) : null;
  const area = game.teamSpawnArea(player?.team() ?? null);
  if (chosen === undefined) return randomPlacement(game, gameID, info, area);
  // Humans who choose again may use the land of their old spawn. Nations may not.
  const mover = player?.type() === PlayerType.Human ? player : null;
  return chosenPlacement(game, chosen, mover, area);
}

function chosenPlacement(
  game: Game,
  chosen: TileRef,
  mover: Player | null,
  area?: SpawnArea,
): SpawnPlacement {
  const onMap = game.isValidRef(chosen);
  if (area && !(onMap && areaContains(area, game.cell(chosen)))) return refused("out_of_team_area");
  const tiles = onMap ? freeLandAround(game, chosen, mover) : [];
  if (tiles.length === 0) return refused("invalid_footprint");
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
  const spawnGrid = game.singleton(SpawnGrid);
  let crowdedSpawn: Spawn | null = null;
  for (let candidate = 0; candidate < MAX_CANDIDATES; candidate++) {
    const x = random.nextInt(area.x, area.x + area.width);
    const y = random.nextInt(area.y, area.y + area.height);
    const center = map.ref(x, y);
    if (!map.isLand(center) || map.hasOwner(center) || map.isBorder(center)) continue;
    const hasRoom = spawnGrid.isFarFromOthers(info, center);
    if (!hasRoom && (crowdedSpawn || info.playerType !== PlayerType.Human)) continue;
    const tiles = spawnDisc(map, center);
    if (!tiles.every((tile) => map.isLand(tile) && !map.hasOwner(tile))) continue;
    if (hasRoom) return { ok: true, spawn: { center, tiles } };
    crowdedSpawn = { center, tiles };
  }
  return crowdedSpawn ? { ok: true, spawn: crowdedSpawn } : refused("auto_placement_exhausted");
}

/** The old land of `mover` counts as free, because the player gives it up. */
function freeLandAround(game: Game, center: TileRef, mover: Player | null): TileRef[] {
  const map = game.map();
  return spawnDisc(map, center).filter(
    (tile) => map.isLand(tile) && (!map.hasOwner(tile) || map.ownerID(tile) === mover?.smallID()),
  );
}

/** The tiles of the disc, in the order in which the player gets them. */
function spawnDisc(map: GameMap, center: TileRef): TileRef[] {
  const width = map.width();
  const x = map.x(center);
  const y = map.y(center);
  const isWhole =
    x >= SPAWN_RADIUS &&
    y >= SPAWN_RADIUS &&
    x < width - SPAWN_RADIUS &&
    y < map.height() - SPAWN_RADIUS;
  if (!isWhole) return discAround(map, center);
  return discSteps.map(({ across, down }) => center + down * width + across);
}

function discAround(map: GameMap, center: TileRef): TileRef[] {
  return [...map.bfs(center, circleFilter(center, SPAWN_RADIUS, true))];
}

/** The offsets of all tiles in a complete disc. */
function stepsFromCenter(): { across: number; down: number }[] {
  const size = 2 * SPAWN_RADIUS + 1;
  const map = new GameMap(size, size, new Uint8Array(size * size), 0);
  const disc = discAround(map, map.ref(SPAWN_RADIUS, SPAWN_RADIUS));
  return disc.map((tile) => ({
    across: map.x(tile) - SPAWN_RADIUS,
    down: map.y(tile) - SPAWN_RADIUS,
  }));
}

/** Spawns a player. A player who has already spawned loses the old land. */
export function applySpawn(game: Game, player: Player, spawn: Spawn): void {
  for (const tile of player.tiles()) player.relinquish(tile);
  // A loop by index. All players spawn in one early tick, when iterators are still slow.
  for (let i = 0; i < spawn.tiles.length; i++) player.conquer(spawn.tiles[i]);
  if (!player.hasSpawned()) game.addExecution(new PlayerExecution(player));
  game.singleton(SpawnGrid).setSpawnTile(player, spawn.center);
}

function refused(reason: SpawnRefusal): SpawnPlacement {
  return { ok: false, reason };
}
