/*
 * Applies a blast to the game in a fixed order: land first, then troops, then units, and finally a
 * redraw of the structures that remain nearby. The loss of land is counted per owner while the
 * tiles are given up, and that count decides how many troops die. Land, troops and units of the
 * launcher are hit like those of anyone else.
 */
import { NUKE_UNIT_TYPES, structureTypes, UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { tilesToDestroy } from "./tilesToDestroy";

const indestructibleTypes = [...NUKE_UNIT_TYPES.types, UnitType.SAMMissile];
const destructibleTypes = Object.values(UnitType).filter(
  (type) => !indestructibleTypes.includes(type),
);

/** In tiles. Structures just outside the blast may look different afterwards. */
const REDRAW_MARGIN = 16;

interface Strike {
  type: UnitType;
  launcher: Player;
  target: TileRef;
}

export function detonate(game: Game, { type, launcher, target }: Strike): void {
  const magnitude = game.config().nukeMagnitudes(type);
  const lostTiles = new Map<number, number>();
  for (const tile of tilesToDestroy(game, target, magnitude)) {
    const owner = game.ownerID(tile);
    // Owner 0 means that nobody holds the tile, so there is no loss to count.
    if (owner !== 0) {
      game.relinquish(tile);
      lostTiles.set(owner, (lostTiles.get(owner) ?? 0) + 1);
    }
    // Unowned land is queued too. The setting for water nukes isn't checked here.
    if (game.isLand(tile)) game.queueWaterConversion(tile);
  }
  // Waits until all tiles are given up, because killTroops takes the current number of tiles as
  // the state after the blast.
  for (const [owner, lost] of lostTiles) {
    const player = game.playerBySmallID(owner);
    if (player.isPlayer()) killTroops(game, type, player, lost);
  }
  destroyUnits(game, target, magnitude.outer, launcher);
  redrawBuildings(game, target, magnitude.outer + REDRAW_MARGIN);
}

/** Each lost tile kills a share of the troops at home, in every attack and on every boat. */
function killTroops(game: Game, type: UnitType, player: Player, lostTiles: number): void {
  const config = game.config();
  const maxTroops = config.maxTroops(player);
  const left = player.numTilesOwned();
  const otherForces = [...player.outgoingAttacks(), ...player.units(UnitType.TransportShip)];
  // Counts down from the land before the blast. With 97 tiles left and 3 lost, the steps use 100,
  // 99 and 98. Each step works on the troops that the previous one left, so the losses compound.
  for (let tiles = left + lostTiles; tiles > left; tiles--) {
    player.removeTroops(config.nukeDeathFactor(type, player.troops(), tiles, maxTroops));
    for (const force of otherForces) {
      const troops = force.troops();
      force.setTroops(troops - config.nukeDeathFactor(type, troops, tiles, maxTroops));
    }
  }
}

function destroyUnits(game: Game, target: TileRef, radius: number, launcher: Player): void {
  const inBlast = new Set(unitsCloserThan(game, target, radius, destructibleTypes));
  if (inBlast.size === 0) return;
  // Goes through all units, because the messages must be in the order of the owners.
  for (const unit of game.units()) if (inBlast.has(unit)) unit.delete(true, launcher);
}

function redrawBuildings(game: Game, target: TileRef, radius: number): void {
  for (const structure of unitsCloserThan(game, target, radius, structureTypes.types)) {
    structure.touch();
  }
}

function unitsCloserThan(
  game: Game,
  target: TileRef,
  radius: number,
  types: readonly UnitType[],
): Unit[] {
  // The distance is compared strictly, so a unit exactly on the radius isn't included. The final
  // argument also lets in structures under construction.
  return game
    .nearbyUnits(target, radius, types, ({ distSquared }) => distSquared < radius * radius, true)
    .map(({ unit }) => unit);
}
