import type { TrainStationImpl } from "./TrainStationImpl";

/** The stations that at most so many railroads in a row lead to: itself, then the nearest. */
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
