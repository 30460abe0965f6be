/*
 * Finds places and players that a boat can attack. `findRandomBoatTarget` samples tiles around a
 * shore, `landingTile` finds the crossing to one given player, and `findNearestIslandEnemy` uses
 * the latter to pick a player overseas. The functions only search and return null if nothing fits;
 * sending the boat is up to the caller.
 */
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Cell } from "../../board/Cell";
import type { TileRef } from "../../board/GameMap";
import { boxCenter, closestTwoTiles, tileBoundingBox } from "../../board/geometry";
import { randomTileAround } from "../../board/randomTileAround";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { canSendBoat, isInReachOfBoats } from "../../pathfinding/transportRoutes";
import { coastOf } from "../frontier";

/**
 * Bounds the random search, which gives up with null after this many draws, counting those that
 * hit water or an unsuitable owner.
 */
const MAX_TRIES = 500;
const MAX_DISTANCE = 150;

export function hasFreeBoat(game: Game, player: Player): boolean {
  return player.unitCount(UnitType.TransportShip) < game.config().boatMaxNumber();
}

/** The landing tile on the shortest way between the coasts of both players. */
export function landingTile(
  game: Game,
  player: Player,
  ownCoast: readonly TileRef[],
  target: Player,
): TileRef | null {
  // `y` is the tile on the target's coast. Only this closest pair is tested, so null doesn't prove
  // that the rest of the coast is out of reach.
  const crossing = closestTwoTiles(game, ownCoast, coastOf(game, target));
  if (crossing === null || !isInReachOfBoats(game, player, crossing.y)) return null;
  return crossing.y;
}

/** A random landing tile near `shore`: unowned, or owned by a player who isn't stronger. */
export function findRandomBoatTarget(
  game: Game,
  player: Player,
  random: SeededRandom,
  shore: TileRef,
  excluded: readonly Player[],
  botsOnly: boolean,
): TileRef | null {
  const place = game.cell(shore);
  // A copy, because the search adds owners of its own and the caller's list must stay as it is.
  const rejectedOwners = new Set(excluded);
  const isTarget = (owner: Player) => {
    if (owner === player || rejectedOwners.has(owner) || owner.troops() > player.troops())
      return false;
    return botsOnly ? owner.type() === PlayerType.Bot : !owner.isFriendly(player);
  };

  for (let i = 0; i < MAX_TRIES; i++) {
    const tile = randomTileAround(game, random, place, MAX_DISTANCE);
    if (tile === null || game.isWater(tile)) continue;
    const owner = game.owner(tile);
    if (owner.isPlayer() && !isTarget(owner)) continue;
    // Only a strict `false` means that no boat can go there, so another falsy result would still
    // count as success.
    if (canSendBoat(game, player, tile) !== false) return tile;
    // One failed route rules out the owner for all remaining draws, which saves further route
    // checks. Unowned tiles have no owner to remember and are tested each time.
    if (owner.isPlayer()) rejectedOwners.add(owner);
  }
  return null;
}

/** A weaker enemy whom a boat can reach: usually the nearest, sometimes the second nearest. */
export function findNearestIslandEnemy(
  game: Game,
  player: Player,
  random: SeededRandom,
): Player | null {
  if (!hasFreeBoat(game, player)) return null;
  const ownCoast = coastOf(game, player);
  if (ownCoast.length === 0) return null;

  // Ranking by the distance between centres is cheap. The costlier search between two coasts then
  // runs only for as many candidates as needed.
  const centre = getPlayerCenter(game, player);
  const candidates = game
    .players()
    .filter((other) => other !== player && !player.isFriendly(other))
    .filter((other) => other.troops() < player.troops())
    .map((other) => ({ other, distance: distance(centre, getPlayerCenter(game, other)) }))
    .sort((a, b) => a.distance - b.distance);

  const reachable: Player[] = [];
  for (const { other } of candidates) {
    if (landingTile(game, player, ownCoast, other) !== null) reachable.push(other);
    // With two reachable players the search stops, as farther ones could no longer be picked.
    // Index 0 is the nearer one.
    if (reachable.length === 2) return reachable[random.chance(3) ? 1 : 0];
  }
  // Reached with at most one player in the list, so either that one or null is returned.
  return reachable[0] ?? null;
}

function getPlayerCenter(game: Game, player: Player): Cell {
  // Without a stored box of the largest cluster, the box around all border tiles is used, which
  // spans separate territories too.
  return boxCenter(
    player.largestClusterBoundingBox ?? tileBoundingBox(game, player.borderTiles().toArray()),
  );
}

function distance(a: Cell, b: Cell): number {
  // Steps along both axes are added: from (10, 20) to (13, 24) it is 3 + 4 = 7. That is enough for
  // sorting and needs no root.
  return Math.abs(a.x - b.x) + Math.abs(a.y - b.y);
}
