import { UnitType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { portsInReach } from "../../pathfinding/transportRoutes";

/**
 * Where a port may send a trade ship, nearest first. A port stands there once for each
 * reason to prefer it, so that a draw from the list favours large ports, friends, and
 * the nearest of those that are far enough for good pay.
 */
export function tradingPorts(game: Game, port: Unit): Unit[] {
  const config = game.config();
  const owner = port.owner();
  const foreign = owner.tradingPartners().flatMap((partner) => partner.units(UnitType.Port));
  const ports = portsInReach(game, port.tile(), foreign);
  const preferred = config.proximityBonusPortsNb(ports.length);

  const draws: Unit[] = [];
  ports.forEach((destination, i) => {
    let weight = destination.level();
    if (game.manhattanDist(port.tile(), destination.tile()) >= config.tradeShipShortRangeDebuff()) {
      if (i < preferred) weight += destination.level();
      if (destination.owner().isFriendly(owner)) weight += destination.level();
    }
    for (let draw = 0; draw < weight; draw++) draws.push(destination);
  });
  return draws;
}
