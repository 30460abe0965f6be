import type { TrainStationImpl } from "./TrainStationImpl";

/** All stations that `start` reaches over at most `maxHops` railroads, itself first. */
export function stationsWithin(start: TrainStationImpl, maxHops: number): Set<TrainStationImpl> {
  const hopsTo = new Map([[start, 0]]);
  for (const [station, hops] of hopsTo) {
    if (hops === maxHops) break;
    for (const railroad of station.getRailroads()) {
      const neighbor = railroad.otherEnd(station);
      if (!hopsTo.has(neighbor)) hopsTo.set(neighbor, hops + 1);
    }
  }
  return new Set(hopsTo.keys());
}
