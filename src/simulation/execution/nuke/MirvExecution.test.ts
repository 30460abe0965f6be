/*
 * Tests a MIRV from its launch to the impact of its warheads, and the choice of their targets on
 * its own. The first group runs `MirvExecution` in a match and checks costs, flight, damage and
 * diplomacy. The last test calls `selectDestinations` directly on a large map, where there is room
 * for hundreds of warheads.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { Relation, UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { drawnMaps, drawRows, plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { MirvExecution } from "./MirvExecution";
import { selectDestinations } from "./warheadTargets";

const gold = 100_000_000n;

describe("a MIRV", () => {
  it("splits into warheads that destroy much of the target's land", () => {
    // Red owns 20 * 40 = 800 tiles in the west and blue 100 * 40 = 4000 in the east, with unowned
    // land between them.
    const { game, players, begin, tick } = testGame({
      map: plains(300, 40),
      players: { red: { gold, land: [0, 0, 20, 40] }, blue: { land: [200, 0, 100, 40] } },
    });
    const { red, blue } = players;
    const silo = red.buildUnit(UnitType.MissileSilo, game.ref(10, 20));
    begin(new MirvExecution(red, game.ref(250, 20)));
    const [warning] = tick()[GameUpdateType.UnitIncoming];
    expect(warning).toMatchObject({
      message: "events_display.mirv_inbound",
      params: { name: "red" },
    });
    expect(silo.isInCooldown()).toBe(false);
    // Red has paid for the silo and the MIRV, which leaves 74,000,000.
    expect(red.gold()).toBe(gold - 1_000_000n - 25_000_000n);

    const [mirv] = red.units(UnitType.MIRV);
    let last = mirv.tile();
    while (mirv.isActive()) {
      // Remembers the tile before each tick, so that the place of the split is known once the MIRV
      // is gone.
      last = mirv.tile();
      tick();
    }
    // The split happens halfway between the silo's column 10 and the target's column 250, near the
    // map's edge.
    expect(game.manhattanDist(last, game.ref(130, 39))).toBeLessThan(12);
    tick();
    const warheads = red.units(UnitType.MIRVWarhead);
    expect(warheads.length).toBeGreaterThan(1);
    // The warhead for the chosen tile itself comes last.
    expect(warheads.at(-1)?.targetTile()).toBe(game.ref(250, 20));
    tick(15);
    expect(red.units(UnitType.MIRVWarhead)).toEqual([]);
    expect(blue.numTilesOwned()).toBeLessThan(4000 - 1000);
    expect(red.numTilesOwned()).toBe(800);
    expect(game.stats().getPlayerStats(red)?.bombs?.mirv).toEqual([1n, 1n]);
  });

  it("ends an alliance with its target, even if the launch fails", () => {
    const { players, begin, tick } = testGame({ map: ["raaa"], players: { red: {}, ally: {} } });
    const { red, ally } = players;
    red.createAllianceRequest(ally)?.accept();
    // Tile 2 is the ally's. Red has no silo, so nothing is launched, yet the alliance ends and
    // both sides become hostile.
    const strike = new MirvExecution(red, 2);
    begin(strike);
    tick();
    expect(strike.isActive()).toBe(false);
    expect(red.isAlliedWith(ally)).toBe(false);
    expect([red.relation(ally), ally.relation(red)]).toEqual([Relation.Hostile, Relation.Hostile]);
  });
});

it("spreads the warheads over one player's land, the farthest target first", () => {
  const { map } = drawnMaps(drawRows(1200, 900, (x) => (x < 100 ? "~" : ".")));
  map.forEachTile((tile) => {
    // Water in the west and unowned land from column 900 on remain as places that must not be
    // chosen.
    if (map.isLand(tile) && map.x(tile) < 900) map.setOwnerID(tile, 7);
  });
  const aim = { tile: map.ref(500, 400), targetID: 7 };
  // A fixed seed makes the selection the same in each run.
  const targets = selectDestinations(map, aim, new SeededRandom(1));
  expect(targets.length).toBeGreaterThan(200);
  expect(targets.every((tile) => map.ownerID(tile) === 7)).toBe(true);
  const distances = targets.map((tile) => map.manhattanDist(tile, aim.tile));
  // Sorts a copy, because `sort` would reorder the very list it is compared with.
  expect(distances).toEqual([...distances].sort((a, b) => b - a));
  expect(distances.at(-1)).toBe(0);
  let closest = Number.POSITIVE_INFINITY;
  for (const a of targets) {
    for (const b of targets) if (a !== b) closest = Math.min(closest, map.manhattanDist(a, b));
  }
  expect(closest).toBeGreaterThanOrEqual(55);
  // The upper bound shows that the warheads are packed about as densely as the minimum distance of
  // 55 permits.
  expect(closest).toBeLessThan(60);
});
