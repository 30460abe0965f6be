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
import { Settlers } from "./Settlers";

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
 * Where a player would begin: at the chosen tile, or at a random spot with room around it. Bots
 * stay out of a match that has no such spot any more; a person begins close to somebody else.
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
  // People correct their choice. Nations settle again and again, and keep off their own land.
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
  const settlers = game.companion(Settlers);
  let crowded: Spawn | null = null;
  for (let candidate = 0; candidate < MAX_CANDIDATES; candidate++) {
    const x = random.nextInt(area.x, area.x + area.width);
    const y = random.nextInt(area.y, area.y + area.height);
    const center = map.ref(x, y);
    if (!map.isLand(center) || map.hasOwner(center) || map.isBorder(center)) continue;
    const hasRoom = settlers.keepDistance(info, center);
    if (!hasRoom && (crowded || info.playerType !== PlayerType.Human)) continue;
    const tiles = spawnDisc(map, center);
    if (!tiles.every((tile) => map.isLand(tile) && !map.hasOwner(tile))) continue;
    if (hasRoom) return { ok: true, spawn: { center, tiles } };
    crowded = { center, tiles };
  }
  return crowded ? { ok: true, spawn: crowded } : refused("auto_placement_exhausted");
}

/** Whoever moves here gives up the land of before, so that it is free, too. */
function freeLandAround(game: Game, center: TileRef, mover: Player | null): TileRef[] {
  const map = game.map();
  return spawnDisc(map, center).filter(
    (tile) => map.isLand(tile) && (!map.hasOwner(tile) || map.ownerID(tile) === mover?.smallID()),
  );
}

/** In the order in which the tiles are settled. */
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

/** The steps to all tiles of a disc that no edge of the map cuts off. */
function stepsFromCenter(): { across: number; down: number }[] {
  const size = 2 * SPAWN_RADIUS + 1;
  const map = new GameMap(size, size, new Uint8Array(size * size), 0);
  const disc = discAround(map, map.ref(SPAWN_RADIUS, SPAWN_RADIUS));
  return disc.map((tile) => ({
    across: map.x(tile) - SPAWN_RADIUS,
    down: map.y(tile) - SPAWN_RADIUS,
  }));
}

/** Settles a player, or moves a settled one: the land of before is given up. */
export function applySpawn(game: Game, player: Player, spawn: Spawn): void {
  for (const tile of player.tiles()) player.relinquish(tile);
  // Everybody settles in one early tick, when iterators still take longer than the rest.
  for (let i = 0; i < spawn.tiles.length; i++) player.conquer(spawn.tiles[i]);
  if (!player.hasSpawned()) game.addExecution(new PlayerExecution(player));
  game.companion(Settlers).settle(player, spawn.center);
}

function refused(reason: SpawnRefusal): SpawnPlacement {
  return { ok: false, reason };
}
