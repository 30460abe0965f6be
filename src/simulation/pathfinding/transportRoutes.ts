import { UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import { byDistanceTo } from "../board/geometry";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Unit } from "../model/Unit";
import { SpatialQuery } from "./SpatialQuery";

/** The start tile of a boat that the player sends to `tile`. False if that is impossible. */
export function canSendBoat(game: Game, player: Player, tile: TileRef): TileRef | false {
  const landing = permittedLanding(game, player, tile);
  if (landing === null) return false;
  return bestTransportShipSpawnTile(game, player, landing) ?? false;
}

/** Whether a boat can reach the tile. Faster than `canSendBoat`, because it searches no path. */
export function isInReachOfBoats(game: Game, player: Player, tile: TileRef): boolean {
  const landing = permittedLanding(game, player, tile);
  return landing !== null && game.singleton(SpatialQuery).shoresToward(player, landing).length > 0;
}

function permittedLanding(game: Game, player: Player, tile: TileRef): TileRef | null {
  if (player.unitCount(UnitType.TransportShip) >= game.config().boatMaxNumber()) return null;
  const owner = game.owner(tile);
  if (owner === player || (owner.isPlayer() && !player.canAttackPlayer(owner))) return null;
  return targetTransportTile(game, tile);
}

/** Where a boat sent to `tile` lands: on the nearest shore of the tile's owner. */
export function targetTransportTile(game: Game, tile: TileRef): TileRef | null {
  return game.singleton(SpatialQuery).closestShore(game.owner(tile), tile);
}

/** The player's shore with the shortest path by water to `tile`. */
export function bestTransportShipSpawnTile(
  game: Game,
  player: Player,
  tile: TileRef,
): TileRef | null {
  return game.singleton(SpatialQuery).closestShoreByWater(player, tile);
}

/** The ports that a ship can reach from the tile, the nearest first. */
export function portsInReach(game: Game, tile: TileRef, ports: readonly Unit[]): Unit[] {
  const component = game.getWaterComponent(tile);
  if (component === null) return [];
  return ports
    .filter((port) => game.getWaterComponent(port.tile()) === component)
    .sort(byDistanceTo(game, tile));
}
