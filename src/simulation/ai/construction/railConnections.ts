import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { StationCluster } from "../../model/Rail";
import type { Unit } from "../../model/Unit";
import type { TrainRelation } from "../../rules/trade";

/** A station with which a new station could trade. */
export interface ReachableStation {
  tile: TileRef;
  cluster: StationCluster | null;
  /** A train's pay there, as a share of its pay at an ally's station. */
  weight: number;
}

/** The stations of the player and of trading neighbours, the highest weight first. */
export function buildReachableStations(game: Game, player: Player): ReachableStation[] {
  const clusters = new Map<Unit, StationCluster | null>();
  for (const station of game.railNetwork().stations()) {
    clusters.set(station.unit, station.getCluster());
  }
  const stations: ReachableStation[] = [];
  const config = game.config();
  const maxGold = Math.max(1, Number(config.trainGold("ally")));
  const addStationsOf = (owner: Player, relation: TrainRelation) => {
    const weight = Number(config.trainGold(relation)) / maxGold;
    for (const unit of owner.units(UnitType.City, UnitType.Port, UnitType.Factory)) {
      const cluster = clusters.get(unit);
      if (cluster !== undefined) stations.push({ tile: unit.tile(), cluster, weight });
    }
  };

  addStationsOf(player, "self");
  for (const neighbor of player.neighbors()) {
    if (!neighbor.isPlayer() || neighbor.type() === PlayerType.Bot) continue;
    if (!player.canTrade(neighbor)) continue;
    if (player.isOnSameTeam(neighbor)) addStationsOf(neighbor, "team");
    else addStationsOf(neighbor, player.isAlliedWith(neighbor) ? "ally" : "other");
  }
  return stations.sort((a, b) => b.weight - a.weight);
}

/** The total weight of all stations in railroad range, counting only the best of each cluster. */
export function computeConnectivityScore(
  game: Game,
  tile: TileRef,
  stations: readonly ReachableStation[],
): number {
  const config = game.config();
  const minDistSquared = config.trainStationMinRange() * config.trainStationMinRange();
  const maxDistSquared = config.trainStationMaxRange() * config.trainStationMaxRange();
  const reached = new Set<StationCluster>();
  let score = 0;
  for (const { tile: other, cluster, weight } of stations) {
    const distSquared = game.euclideanDistSquared(tile, other);
    if (distSquared < minDistSquared || distSquared > maxDistSquared) continue;
    if (cluster !== null) {
      if (reached.has(cluster)) continue;
      reached.add(cluster);
    }
    score += weight;
  }
  return score;
}
