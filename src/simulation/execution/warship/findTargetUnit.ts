import { UnitType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";

/** In the order of their priority. */
const targetTypes = [UnitType.TransportShip, UnitType.Warship, UnitType.TradeShip];
/** For players without a port, who can't bring captured ships home. */
const combatTypes = targetTypes.slice(0, 2);

/** The nearest ship of the type with the highest priority. */
export function findTargetUnit(
  game: Game,
  warship: Unit,
  isExcluded: (unit: Unit) => boolean,
): Unit | undefined {
  const range = game.config().warshipTargettingRange();
  const types = warship.owner().units(UnitType.Port).length > 0 ? targetTypes : combatTypes;
  let best: Unit | undefined;
  let bestRank = targetTypes.length;
  let bestDistance = Number.POSITIVE_INFINITY;
  for (const { unit, distSquared } of game.nearbyUnits(warship.tile(), range, types)) {
    const rank = targetTypes.indexOf(unit.type());
    if (rank > bestRank || (rank === bestRank && distSquared >= bestDistance)) continue;
    if (isExcluded(unit) || !isTarget(game, warship, unit)) continue;
    best = unit;
    bestRank = rank;
    bestDistance = distSquared;
  }
  return best;
}

function isTarget(game: Game, warship: Unit, unit: Unit): boolean {
  const owner = warship.owner();
  if (unit.owner() === owner) return false;
  if (unit.type() === UnitType.TradeShip && !isWorthCapturing(game, warship, unit)) return false;
  return owner.canAttackPlayer(unit.owner(), true);
}

function isWorthCapturing(game: Game, warship: Unit, tradeShip: Unit): boolean {
  const owner = warship.owner();
  if (tradeShip.isSafeFromPirates()) return false;
  const destination = tradeShip.targetUnit()?.owner();
  if (destination && (destination === owner || destination.isFriendly(owner))) return false;
  const patrolTile = warship.patrolTile();
  const range = game.config().warshipPatrolRange();
  const isFarOut =
    patrolTile !== undefined &&
    game.euclideanDistSquared(patrolTile, tradeShip.tile()) > range * range;
  if (isFarOut) return false;
  // Otherwise the warship would wait for a ship on the other side of an isthmus.
  const sea = game.getWaterComponent(warship.tile());
  return sea === null || game.hasWaterComponent(tradeShip.tile(), sea);
}
