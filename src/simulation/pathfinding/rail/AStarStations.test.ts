/*
 * Checks the search between stations with a small fake network, in which the id of a station is
 * also its tile and its index in the list. The tests cover stations added after the first search,
 * separate clusters and the limit on neighbors.
 */
import { expect, test } from "vitest";
import type { StationCluster, TrainStation } from "../../model/Rail";
import { drawnMap } from "../../testing/drawnMaps";
import { AStarStations } from "./AStarStations";

type FakeStation = Pick<TrainStation, "id" | "tile" | "neighbors" | "getCluster">;

const map = drawnMap(".".repeat(100));
const cluster = { stations: new Set() } as unknown as StationCluster;

/** Stations in a row. `links` lists the neighbor ids of each station. */
function network(links: number[][]) {
  const stations: TrainStation[] = [];
  const add = (neighborIds: number[], itsCluster = cluster) => {
    const id = stations.length;
    const station: FakeStation = {
      id,
      tile: () => id,
      // Looks up the neighbors at call time, so a station can link to one that is added later.
      neighbors: () => neighborIds.map((neighbor) => stations[neighbor]),
      getCluster: () => itsCluster,
    };
    stations.push(station as TrainStation);
  };
  for (const neighborIds of links) add(neighborIds);
  return { stations, add, count: () => stations.length, getById: (id: number) => stations[id] };
}

test("finds paths inside a cluster, also to stations built later", () => {
  // Station 2 already links to station 3, which doesn't exist yet. The first search ends at
  // station 2 before it asks for those neighbors.
  const rails = network([[1], [0, 2], [1, 3]]);
  const finder = new AStarStations(map, rails);
  const ids = (from: number, to: number) =>
    finder.findPath(rails.stations[from], rails.stations[to])?.map((station) => station.id) ?? null;
  expect(ids(0, 2)).toEqual([0, 1, 2]);
  rails.add([2]);
  expect(ids(0, 3)).toEqual([0, 1, 2, 3]);
  // The link to station 0 doesn't help, because the new station belongs to another cluster.
  rails.add([0], { stations: new Set() } as unknown as StationCluster);
  expect(ids(4, 0)).toBeNull();
});

test("uses only the first 32 neighbors of a station", () => {
  const rails = network([Array.from({ length: 40 }, (_, i) => i + 1), ...Array(40).fill([0])]);
  const finder = new AStarStations(map, rails);
  const [junction, ...others] = rails.stations;
  // `others` leaves out the junction, so index 31 is the 32nd neighbor and index 32 the first one
  // beyond the limit.
  expect(finder.findPath(junction, others[31])).toHaveLength(2);
  expect(finder.findPath(junction, others[32])).toBeNull();
});
