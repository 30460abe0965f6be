/*
 * Settles one stop of a train. Factories pay nothing. At other stations, the relation between the
 * two owners sets the amount, which is paid in full to each of them and not split.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TrainRelation } from "../../rules/trade";
import type { TrainStationImpl } from "./TrainStationImpl";

/** Pays the train's owner. If another player owns the station, that player gets the same amount. */
export function tradeAtStation(game: Game, station: TrainStationImpl, trainOwner: Player): void {
  if (station.unit.type() === UnitType.Factory) return;
  const owner = station.unit.owner();
  const gold = game.config().trainGold(trainRelation(trainOwner, owner));
  if (owner !== trainOwner) {
    owner.addGold(gold, station.tile());
    game.stats().trainExternalTrade(trainOwner, gold);
  }
  trainOwner.addGold(gold, station.tile());
  game.stats().trainSelfTrade(trainOwner, gold);
}

function trainRelation(trainOwner: Player, stationOwner: Player): TrainRelation {
  if (trainOwner === stationOwner) return "self";
  // The team is checked before the alliance, so team mates who are also allies count as "team".
  if (trainOwner.isOnSameTeam(stationOwner)) return "team";
  return trainOwner.isAlliedWith(stationOwner) ? "ally" : "other";
}
