import { UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import { byDistanceTo } from "../board/geometry";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Unit } from "../model/Unit";
import { SpatialQuery } from "./SpatialQuery";

/** The tile where a boat that the player sends toward `tile` sets out. */
export function canSendBoat(game: Game, player: Player, tile: TileRef): TileRef | false {
  const landing = permittedLanding(game, player, tile);
  if (landing === null) return false;
  return bestTransportShipSpawnTile(game, player, landing) ?? false;
}

/** Whether it would set out at all, which is known without a search for the way. */
export function isInReachOfBoats(game: Game, player: Player, tile: TileRef): boolean {
  const landing = permittedLanding(game, player, tile);
  return landing !== null && game.companion(SpatialQuery).shoresToward(player, landing).length > 0;
}

function permittedLanding(game: Game, player: Player, tile: TileRef): TileRef | null {
  if (player.unitCount(UnitType.TransportShip) >= game.config().boatMaxNumber()) return null;
  const owner = game.owner(tile);
  if (owner === player || (owner.isPlayer() && !player.canAttackPlayer(owner))) return null;
  return targetTransportTile(game, tile);
}

/** Where a boat sent toward `tile` lands: on the nearest shore of the same owner. */
export function targetTransportTile(game: Game, tile: TileRef): TileRef | null {
  return game.companion(SpatialQuery).closestShore(game.owner(tile), tile);
}

/** The player's own shore that is nearest by water. */
export function bestTransportShipSpawnTile(
  game: Game,
  player: Player,
  tile: TileRef,
): TileRef | null {
  return game.companion(SpatialQuery).closestShoreByWater(player, tile);
}

/** Those of the ports to which there is a way by water from the tile, nearest first. */
export function portsInReach(game: Game, tile: TileRef, ports: readonly Unit[]): Unit[] {
  const sea = game.getWaterComponent(tile);
  if (sea === null) return [];
  return ports
    .filter((port) => game.getWaterComponent(port.tile()) === sea)
    .sort(byDistanceTo(game, tile));
}
