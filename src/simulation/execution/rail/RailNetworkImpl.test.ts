/*
 * Checks how the railway grows, splits and shrinks as stations are added and removed. A seeded
 * random run compares the stored railroads and clusters with a fresh search of the connections,
 * and smaller tests lay stations along a line where the distances are easy to follow. The last
 * test covers the preview for a planned structure, which builds nothing.
 */
import { describe, expect, it } from "vitest";
import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { RailNetworkImpl } from "./RailNetworkImpl";
import { stationsWithin } from "./stationsWithin";
import { TrainStationExecution } from "./TrainStationExecution";
import type { TrainStationImpl } from "./TrainStationImpl";

/**
 * Without a map of its own, a test gets 300 by 60 tiles of red land, so distance is what decides
 * about connections.
 */
function railway(map = drawRows(300, 60, () => "r")) {
  const { game, players, tick, begin } = testGame({ map, players: { red: {} } });
  const network = game.singleton(RailNetworkImpl);
  const build = (x: number, y = 20, type = UnitType.City) =>
    players.red.buildUnit(type, game.ref(x, y));
  return {
    game,
    network,
    build,
    connect: (x: number, y?: number, type?: UnitType) => network.connectStation(build(x, y, type)),
    /** The updates of the tick in which the station joins the network. */
    connectInTick(x: number, y?: number): GameUpdates {
      // Goes through an execution, because the updates are collected from the result of a tick.
      begin(new TrainStationExecution(build(x, y)));
      return tick();
    },
  };
}

const neighborIds = (station: TrainStationImpl) => station.neighbors().map(({ id }) => id);

it("keeps railroads, stations and clusters consistent while stations come and go", () => {
  // The sea separates west and east down to row 149. Railroads can pass only through the land
  // below it.
  const { game, network, connect } = railway(
    drawRows(300, 200, (x, y) => (x > 140 && x < 160 && y < 150 ? "~" : "r")),
  );
  const random = new SeededRandom(1);
  for (let round = 0; round < 150; round++) {
    const stations = [...network.stations()];
    if (stations.length > 20 && random.chance(2)) {
      network.removeStation(random.randElement(stations).unit);
    } else {
      const tile = random.nextInt(0, 300 * 200);
      if (game.isLand(tile)) connect(game.x(tile), game.y(tile));
    }
    // Clusters are recomputed only now and then, so stations are also added and removed while some
    // clusters are out of date.
    if (random.chance(3)) network.recomputeClusters();
  }
  // A removal leaves its cluster undivided until this call, so the comparison below needs it.
  network.recomputeClusters();

  const stations = [...network.stations()];
  expect(new Set(stations.map(({ id }) => id)).size).toBe(stations.length);
  // Makes sure that the loop below has railroads to look at.
  expect(stations.flatMap(neighborIds).length).toBeGreaterThan(20);
  for (const station of stations) {
    // The search follows railroads without a limit, so it finds exactly what a cluster should
    // hold.
    expect(station.getCluster()?.stations).toEqual(stationsWithin(station, Infinity));
    for (const railroad of station.getRailroads()) {
      expect(railroad.otherEnd(station).getRailroads()).toContain(railroad);
      expect(railroad.tiles.length).toBeGreaterThan(0);
      for (const tile of railroad.tiles) {
        expect(network.overlappingRailroads(tile)).toContain(railroad.id);
      }
    }
  }
});

describe("a new station", () => {
  it("gets railroads to the nearest stations, except those that it reaches through others", () => {
    const { connect } = railway();
    const [a, b, c] = [0, 50, 100].map((x) => connect(x));
    // Station 3 is 100 tiles from station 1, but reaches it through station 2 and gets no direct
    // railroad.
    expect([a, b, c].map(neighborIds)).toEqual([[2], [1, 3], [2]]);
    // This station is 30 tiles south of station 3. Station 2 is about 58 tiles away and already
    // reachable through station 3.
    expect(neighborIds(connect(100, 50))).toEqual([3]);
  });

  it.each([
    ["within 15 tiles", drawRows(200, 20, () => "r"), 15, 0],
    ["16 tiles away", drawRows(200, 20, () => "r"), 16, 1],
    ["beyond 100 tiles", drawRows(200, 20, () => "r"), 101, 0],
    ["across the sea", drawRows(200, 20, (x) => (x > 20 && x < 40 ? "~" : "r")), 50, 0],
    [
      "behind a bay that takes 120 tiles to go round",
      drawRows(200, 60, (x, y) => (x > 20 && x < 40 && y < 55 ? "~" : "r")),
      50,
      0,
    ],
  ])("gets a railroad to another station only if it can reach it: %s", (_, map, x, railroads) => {
    const { connect } = railway(map);
    const other = connect(0, 10);
    expect(neighborIds(connect(x, 10))).toHaveLength(railroads);
    // A station without railroads has a cluster of its own, of size 1.
    expect(other.getCluster()?.size()).toBe(1 + railroads);
  });

  it("splits a railroad that passes close to it", () => {
    const { connect, connectInTick, network } = railway();
    const [a, b] = [connect(0), connect(60)];
    const [railroad] = a.getRailroads();
    const updates = connectInTick(30, 22);
    const along = [...railroad.tiles];
    // The map is 300 tiles wide, so the remainder is the x of a tile. The second part begins with
    // the tile at x 30.
    const cut = along.findIndex((tile) => tile % 300 === 30);
    expect(updates[GameUpdateType.RailroadSnapEvent]).toEqual([
      {
        type: GameUpdateType.RailroadSnapEvent,
        originalId: 0,
        newId1: 1,
        newId2: 2,
        tiles1: along.slice(0, cut),
        tiles2: along.slice(cut),
      },
    ]);
    // Clients learn of the split from the snap event alone, not from a removal and two
    // constructions.
    expect(updates[GameUpdateType.RailroadConstructionEvent]).toEqual([]);
    expect(updates[GameUpdateType.RailroadDestructionEvent]).toEqual([]);
    expect([a, b].map(neighborIds)).toEqual([[3], [3]]);
    expect(network.overlappingRailroads(a.tile())).not.toContain(0);
  });

  it("does not split a railroad that only begins close to it", () => {
    const { connect } = railway();
    const [a, b, beside] = [0, 60, 62].map((x) => connect(x));
    // The later station lays the railroad, so this one starts at x 60, and its tile nearest to x
    // 62 is the first. The new station is also too close to its neighbour and connects to the one
    // at x 0.
    expect([a, b, beside].map(neighborIds)).toEqual([[b.id, beside.id], [a.id], [a.id]]);
  });

  it("joins clusters, but not a part that was just cut off", () => {
    const { connect, network } = railway(drawRows(400, 40, () => "r"));
    const [far, near, middle, lost] = [0, 180, 280, 380].map((x) => connect(x));
    expect([far, near].map((station) => station.getCluster()?.size())).toEqual([1, 3]);
    // This cuts off the station at 380, but it stays in the cluster of the one at 180 until the
    // recomputation.
    network.removeStation(middle.unit);
    // Lies 90 tiles from both 0 and 180 and joins their clusters while one of them is still out of
    // date. The merged cluster must be divided later too.
    const link = connect(90);
    network.recomputeClusters();
    expect(link.getCluster()?.stations).toEqual(new Set([far, near, link]));
    expect(lost.getCluster()?.stations).toEqual(new Set([lost]));
  });
});

it("the removal of a station splits its cluster", () => {
  const { connect, network } = railway();
  const [a, b, c] = [0, 50, 100].map((x) => connect(x));
  network.removeStation(b.unit);
  expect([a, c].map(neighborIds)).toEqual([[], []]);
  expect(b.unit.hasTrainStation()).toBe(false);
  network.recomputeClusters();
  expect([...a.getCluster()!.stations]).toEqual([a]);
  expect([...c.getCluster()!.stations]).toEqual([c]);
  // The ID of the removed station is not used again.
  expect(connect(200).id).toBe(4);
});

it("shows which railroads a planned structure would get", () => {
  const { game, network, connect, build } = railway(drawRows(300, 200, () => "r"));
  const tile = game.ref(150, 100);
  const ghosts = (type = UnitType.City, at = tile) => network.computeGhostRailPaths(type, at);
  const [a, b] = [connect(150, 60), connect(150, 20)];
  expect(neighborIds(a)).toEqual([b.id]);
  // Without a factory in range there is nothing to preview.
  expect(ghosts()).toEqual([]);

  build(150, 5, UnitType.Factory);
  // The factory is 95 tiles away and is not a station itself. The path leads to the nearer
  // station, through which the other one is reachable.
  expect(ghosts().map((path) => [path[0], path.at(-1)])).toEqual([[tile, a.tile()]]);
  expect(ghosts(UnitType.Factory)).toEqual([]);
  // Two tiles from the existing railroad, a city would split that railroad instead of getting a
  // new one.
  expect(ghosts(UnitType.City, game.ref(152, 40))).toEqual([]);
});
