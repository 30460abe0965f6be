/*
 * Checks how queued land turns into water on drawn maps, where `~` is ocean, `=` is lake, `.` is
 * land and `#` is impassable land. The tests queue tiles, call `tick`, and compare the terrain
 * with a map drawn in the expected state. Others check when the water graph is rebuilt, and which
 * bodies of water a tile near a shore belongs to.
 */
import { describe, expect, it } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import type { GameMap, TileRef } from "../../board/GameMap";
import { drawnMaps, drawRows } from "../../testing/drawnMaps";
import { WaterManager } from "./WaterManager";

function managerOf(rows: readonly string[]) {
  const { map, miniMap } = drawnMaps(rows);
  return { map, miniMap, waters: new WaterManager(map, miniMap, false) };
}

const terrain = (map: GameMap) => [...map.terrainCopy()];
const differences = (before: number[], after: number[]) =>
  before.flatMap((byte, tile) => (byte === after[tile] ? [] : [tile]));

describe("land that turns into water", () => {
  it.each([
    [
      "becomes ocean beside the ocean, and so does a lake that it connects",
      "~~oo==..==",
      "~~~~~~..==",
    ],
    ["becomes lake without a connection to the ocean", "~~..oo..", "~~..==.."],
    ["never includes impassable land", "~~o#o..", "~~~#=.."],
  ])("%s", (_, drawing, expected) => {
    const rows = Array.from({ length: 4 }, () => drawing);
    // An `o` marks land to sink. The map has plain land there, so the marks are read from
    // `drawing` below.
    const { map, waters } = managerOf(rows.map((row) => row.replaceAll("o", ".")));
    const before = terrain(map);
    map.forEachTile((tile) => {
      if ("o#".includes(drawing[map.x(tile)])) waters.queueTile(tile);
    });
    const changed = waters.tick(1);
    expect(terrain(map)).toEqual(terrain(drawnMaps(rows.map(() => expected)).map));
    // `changed` must also hold tiles that weren't queued, such as the lake at columns 4 and 5 that
    // becomes ocean in the first case.
    expect([...changed].sort((a, b) => a - b)).toEqual(differences(before, terrain(map)));
  });

  it("gets the same depths and coasts as a map drawn with this water", () => {
    const width = 400;
    const rows = drawRows(width, 260, (x, y) => {
      if (x > 120 && x < 150 && y > 100) return "#";
      return x > 150 && x < 390 && y > 20 && y < 240 ? "." : "~";
    });
    const { map, waters } = managerOf(rows);
    const random = new SeededRandom(4);
    // The craters add up on one map, so the comparison at the end covers the result of all eight
    // ticks.
    for (let tick = 0; tick < 8; tick++) {
      const crater = map.circleSearch(
        map.ref(random.nextInt(140, 400), random.nextInt(0, 260)),
        random.nextInt(5, 60),
      );
      for (const tile of crater) waters.queueTile(tile);
      const before = terrain(map);
      const changed = waters.tick(tick);
      expect(new Set(changed).size).toBe(changed.length);
      expect([...changed].sort((a, b) => a - b)).toEqual(differences(before, terrain(map)));
    }
    // Land keeps its first character, so that `.` and `#` stay distinct, while water is drawn by
    // its present kind.
    const redrawn = drawRows(width, 260, (x, y) => {
      const tile = map.ref(x, y);
      if (map.isLand(tile)) return rows[y][x];
      return map.isOcean(tile) ? "~" : "=";
    });
    expect(terrain(map)).toEqual(terrain(drawnMaps(redrawn).map));
  });

  it("stays land if a player conquered it meanwhile", () => {
    const { map, waters } = managerOf(["~~...."]);
    map.setOwnerID(2, 1);
    map.setFallout(3, true);
    // Tile 2 has an owner and must stay land. Tile 3 has only fallout, so it must sink and no
    // longer count as fallout.
    for (const tile of [2, 3]) waters.queueTile(tile);
    waters.tick(1);
    expect([map.isLand(2), map.isLand(3), map.numTilesWithFallout()]).toEqual([true, false, 0]);
  });
});

it("rebuilds the graph at most every 20 ticks", () => {
  const { map, waters } = managerOf(drawRows(20, 4, (x) => (x < 4 ? "~" : ".")));
  const sinkColumns = (x: number) => {
    for (let y = 0; y < 4; y++) for (const dx of [0, 1]) waters.queueTile(map.ref(x + dx, y));
  };
  const rebuilds: number[] = [];
  for (let tick = 0; tick < 60; tick++) {
    if (tick === 5) sinkColumns(4);
    if (tick === 25) sinkColumns(6);
    // Read before `tick`, so that a rebuild is recorded under the tick that made it. The water of
    // tick 5 waits until 20, that of tick 25 until 40.
    const version = waters.waterGraphVersion();
    waters.tick(tick);
    if (waters.waterGraphVersion() !== version) rebuilds.push(tick);
  }
  expect(rebuilds).toEqual([20, 40]);
});

describe("the water component of a tile", () => {
  const rows = drawRows(24, 3, (x) => (x < 4 ? "~" : x > 21 ? "=" : "."));
  const componentAt = (waters: WaterManager, tile: TileRef) => waters.getWaterComponent(tile);

  it("is known up to two mini map tiles inland", () => {
    const { waters } = managerOf(rows);
    const sea = componentAt(waters, 0)!;
    const lake = componentAt(waters, 23)!;
    expect(sea).not.toBe(lake);
    // The sea ends at tile 3, so 7 is four tiles inland and still known, but 8 is too far. The
    // lake starts at 22, so the same holds for 18 and 17.
    expect([7, 8, 17, 18].map((tile) => componentAt(waters, tile))).toEqual([
      sea,
      null,
      null,
      lake,
    ]);
    expect(waters.hasWaterComponent(7, sea)).toBe(true);
    expect(waters.hasWaterComponent(7, lake)).toBe(false);
    expect(waters.hasWaterComponent(8, sea)).toBe(false);
  });

  it("is not the water behind a narrow strip of land", () => {
    const { waters } = managerOf(drawRows(10, 2, (x) => "~~~~..===="[x]));
    const [sea, lake] = [0, 9].map((tile) => componentAt(waters, tile)!);
    const reaches = (tile: TileRef) => [sea, lake].map((c) => waters.hasWaterComponent(tile, c));
    // Tile 4 is land between both waters and reaches both, but 3 and 6 are water and belong to one
    // body only.
    expect([3, 4, 6].map(reaches)).toEqual([
      [true, false],
      [true, true],
      [false, true],
    ]);
  });

  it("is the same everywhere without a graph", () => {
    const { map, miniMap } = drawnMaps(rows);
    const waters = new WaterManager(map, miniMap, true);
    // Without a graph, even this tile far inland has component 0, and an unrelated number such as
    // 5 is accepted too.
    expect(componentAt(waters, 12)).toBe(0);
    expect(waters.hasWaterComponent(12, 5)).toBe(true);
  });
});
