import { UnitType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { portsInReach } from "../../pathfinding/transportRoutes";

/**
 * The ports to which a trade ship can sail, nearest first. Large ports, friends' ports and the
 * nearest ports outside the short range are listed several times, so that a random choice favours
 * them.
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
