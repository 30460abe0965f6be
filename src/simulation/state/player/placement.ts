/*
 * Finds the tile where an ordered unit really appears. `spawnTile` chooses a rule by unit type:
 * missiles start at a ready silo, warships at a port, and structures on the player's own land near
 * the order. The structure rules share one distance, `structureMinDist`, which limits both how far
 * a building may move from the ordered tile and how close it may stand to another one.
 * `hasRoomNear` applies the same conditions but stops at the first suitable tile. Nothing is
 * remembered between calls, so a result holds just for the state of the game at that moment.
 */
import { GameMode, structureTypes, UnitType } from "../../../protocol/vocabulary";
import { assertNever } from "../../basics/assertNever";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { closestTileTo, manhattanFilter } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { canSendBoat, portsInReach } from "../../pathfinding/transportRoutes";

/** The tile where a unit appears if the player orders it for `tile`. False if it can't be built. */
export function spawnTile(
  game: Game,
  player: Player,
  type: UnitType,
  tile: TileRef,
  validTiles?: readonly TileRef[],
): TileRef | false {
  switch (type) {
    case UnitType.MIRV:
      // Without an owner of the target, `&&` returns false before any silo is looked up.
      return game.hasOwner(tile) && nukeSpawn(game, player, tile, type);
    case UnitType.AtomBomb:
    case UnitType.HydrogenBomb:
      return nukeSpawn(game, player, tile, type);
    case UnitType.MIRVWarhead:
    case UnitType.Shell:
    case UnitType.SAMMissile:
      return tile;
    case UnitType.Port:
      return portSpawn(game, player, tile, validTiles);
    case UnitType.Warship:
      if (!game.isOcean(tile)) return false;
      // The ship starts at the first port in the list, not at the ordered tile. An empty list
      // gives undefined, which becomes false.
      return portsInReach(game, tile, player.units(UnitType.Port))[0]?.tile() ?? false;
    case UnitType.TransportShip:
      return canSendBoat(game, player, tile);
    case UnitType.TradeShip:
      // The result is the tile itself, not true. Tile 0, the top left corner, is a valid result,
      // so callers must compare with false instead of testing for truth.
      return player.units(UnitType.Port).some((port) => port.tile() === tile) && tile;
    case UnitType.Train:
      return game.isLand(tile) && tile;
    case UnitType.MissileSilo:
    case UnitType.DefensePost:
    case UnitType.SAMLauncher:
    case UnitType.City:
    case UnitType.Factory:
      // Usually there is room at the tile itself, so no search is needed.
      if (validTiles === undefined && hasRoomForStructure(game, player, tile)) return tile;
      // Takes the first entry, so a list passed by the caller must be sorted by preference, as
      // `validStructureSpawnTiles` does.
      return (validTiles ?? validStructureSpawnTiles(game, player, tile))[0] ?? false;
    default:
      return assertNever(type);
  }
}

function hasRoomForStructure(game: Game, player: Player, tile: TileRef): boolean {
  const spacing = game.config().structureMinDist();
  // The comparison is strict: with a spacing of 15, a structure at a squared distance of 224 is
  // too close, but one at 225 is not.
  const isTooClose = ({ distSquared }: { distSquared: number }) => distSquared < spacing * spacing;
  return (
    game.ownerID(tile) === player.smallID() &&
    game.nearbyUnits(tile, spacing, structureTypes.types, isTooClose, true).length === 0
  );
}

/** The player's tiles around `tile` that are far enough from every structure, nearest first. */
export function validStructureSpawnTiles(game: Game, player: Player, tile: TileRef): TileRef[] {
  if (game.ownerID(tile) !== player.smallID()) return [];
  const { isInReach, hasRoom } = siteFilters(game, player, tile);
  // The search spreads from tile to tile through the player's land, so land in range that is cut
  // off by foreign tiles is not reached. Filtering by `hasRoom` comes afterwards, because a tile
  // without room may still lead to one that has it.
  return [...game.bfs(tile, isInReach)]
    .filter(hasRoom)
    .sort((a, b) => game.euclideanDistSquared(tile, a) - game.euclideanDistSquared(tile, b));
}

/** Whether `spawnTile` would find a tile for a structure. Faster, because any tile will do. */
export function hasRoomNear(game: Game, player: Player, type: UnitType, tile: TileRef): boolean {
  if (game.ownerID(tile) !== player.smallID()) return false;
  const { isInReach, hasRoom, structures } = siteFilters(game, player, tile);
  // Usually there is no room, and `isCrowded` finds that out faster than a search.
  if (isCrowded(game, player, tile, structures)) return false;
  // Ports need these extra conditions because `portSpawn` has them too. Both must change together,
  // or the two answers will differ.
  const isPortSite = manhattanFilter(tile, game.config().radiusPortSpawn());
  let isFound = false;
  // Once a tile is found, the filter rejects all others, which ends the search.
  game.bfs(tile, (map, next) => {
    if (isFound || !isInReach(map, next)) return false;
    const suits = type !== UnitType.Port || (isPortSite(map, next) && map.isOceanShore(next));
    isFound = suits && hasRoom(next);
    // A tile that doesn't suit is still accepted, so that the search can continue beyond it.
    return true;
  });
  return isFound;
}

/** Whether all of the player's tiles around `tile` are too close to a structure. */
function isCrowded(
  game: Game,
  player: Player,
  tile: TileRef,
  structures: readonly TileRef[],
): boolean {
  // Checks the square around the tile without regard to connections. True therefore proves that
  // there is no room, while false may come from a tile the search can't reach, so the caller must
  // still search.
  const spacing = game.config().structureMinDist();
  const map = game.map();
  const width = map.width();
  // Coordinates are read once here, since the loops below compare many tiles with each structure.
  const xs = structures.map((structure) => map.x(structure));
  const ys = structures.map((structure) => map.y(structure));
  const isTaken = (x: number, y: number) => {
    for (let i = 0; i < xs.length; i++) {
      if ((x - xs[i]) * (x - xs[i]) + (y - ys[i]) * (y - ys[i]) < spacing * spacing) return true;
    }
    return false;
  };
  const centreX = map.x(tile);
  const centreY = map.y(tile);
  // The square is cut off at the edges of the map. With a spacing of 15 and a centre at x = 3, the
  // columns run from 0 to 18.
  const lastX = Math.min(width - 1, centreX + spacing);
  const lastY = Math.min(map.height() - 1, centreY + spacing);
  for (let y = Math.max(0, centreY - spacing); y <= lastY; y++) {
    for (let x = Math.max(0, centreX - spacing); x <= lastX; x++) {
      const distSquared = (x - centreX) * (x - centreX) + (y - centreY) * (y - centreY);
      // Skips the corners of the square, which lie outside the circle that `isInReach` allows.
      if (distSquared >= spacing * spacing || isTaken(x, y)) continue;
      if (map.ownerID(y * width + x) === player.smallID()) return false;
    }
  }
  return true;
}

/** Filters for the tiles where a structure can be built that is ordered for `tile`. */
function siteFilters(game: Game, player: Player, tile: TileRef) {
  const spacing = game.config().structureMinDist();
  const tooClose = (a: TileRef, b: TileRef) => game.euclideanDistSquared(a, b) < spacing * spacing;
  // Twice the spacing is enough: a site is less than one spacing from `tile`, and a structure
  // blocks it from less than one spacing away. With 15, no structure 30 or more tiles away can
  // matter.
  const structures = game
    .nearbyUnits(tile, 2 * spacing, structureTypes.types, undefined, true)
    .map(({ unit }) => unit.tile());
  return {
    structures,
    isInReach: (map: ReadonlyGameMap, next: TileRef) =>
      tooClose(tile, next) && map.ownerID(next) === player.smallID(),
    hasRoom: (place: TileRef) => !structures.some((structure) => tooClose(place, structure)),
  };
}

function portSpawn(
  game: Game,
  player: Player,
  tile: TileRef,
  validTiles: readonly TileRef[] = validStructureSpawnTiles(game, player, tile),
): TileRef | false {
  if (validTiles.length === 0) return false;
  const valid = new Set(validTiles);
  // A port must be within the Manhattan radius, on an ocean shore and among the valid structure
  // tiles. The set keeps that last check fast for each tile of the search.
  const coast = [...game.bfs(tile, manhattanFilter(tile, game.config().radiusPortSpawn()))].filter(
    (place) => valid.has(place) && game.isOceanShore(place),
  );
  return closestTileTo(game, coast, tile)[0] ?? false;
}

/**
 * Returns the tile of the launching silo, not the target. False means that the launch is forbidden
 * or that no silo is ready.
 */
function nukeSpawn(game: Game, player: Player, tile: TileRef, type: UnitType): TileRef | false {
  if (game.isSpawnImmunityActive()) return false;
  const owner = game.owner(tile);
  if (owner.isPlayer() && player.isOnSameTeam(owner)) return false;
  // A MIRV skips the check of the blast area, but the owner of its target has already been
  // compared with the player's team above.
  if (type !== UnitType.MIRV && wouldHitTeamMate(game, player, tile, type)) return false;
  const ready = player
    .units(UnitType.MissileSilo)
    .filter((silo) => !silo.isInCooldown() && !silo.isUnderConstruction());
  return nearest(game, ready, tile);
}

/**
 * Looks for team mates' structures within the outer blast radius, so a bomb aimed at an enemy's
 * tile can still be refused. Other game modes skip this.
 */
function wouldHitTeamMate(game: Game, player: Player, tile: TileRef, type: UnitType): boolean {
  if (game.config().gameConfig().gameMode !== GameMode.Team) return false;
  const { outer } = game.config().nukeMagnitudes(type);
  return game.anyUnitNearby(tile, outer, structureTypes.types, (structure) =>
    player.isOnSameTeam(structure.owner()),
  );
}

/**
 * With no units there is no closest tile, and the result is false.
 */
function nearest(game: Game, units: readonly Unit[], tile: TileRef): TileRef | false {
  const places = units.map((unit) => unit.tile());
  return closestTileTo(game, places, tile)[0] ?? false;
}
