/*
 * Compares the nearest-tile search with a plain `bfs`, then checks that a boat's start follows a
 * change of the border within one tick.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { manhattanFilter } from "../board/geometry";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { SpatialQuery } from "./SpatialQuery";

const REACH = 8;

it("finds the nearest tile, and of several the same one as `bfs`", () => {
  const plains = (width: number, height: number) =>
    testGame({ map: drawRows(width, height, () => ".") }).game;
  const game = plains(40, 30);
  // Has a margin of `REACH` on all sides, so that the map's edge never cuts off the `bfs` and
  // changes its order. Tile (0, 0) lies at (8, 8) here.
  const open = plains(40 + 2 * REACH, 30 + 2 * REACH);
  const query = new SpatialQuery(game);
  const random = new SeededRandom(3);
  const marked = new Set<number>();
  game.forEachTile((tile) => random.chance(25) && marked.add(tile));
  const onOpenLand = (tile: number) => open.ref(game.x(tile) + REACH, game.y(tile) + REACH);
  const markedThere = new Map([...marked].map((tile) => [onOpenLand(tile), tile]));

  game.forEachTile((tile) => {
    const center = onOpenLand(tile);
    // The sort is stable, so equally near tiles keep the order in which `bfs` found them, and
    // `found[0]` settles ties.
    const found = [...open.bfs(center, manhattanFilter(center, REACH))]
      .filter((near) => markedThere.has(near))
      .sort((a, b) => open.manhattanDist(center, a) - open.manhattanDist(center, b));
    const expected = found.length === 0 ? null : markedThere.get(found[0]);
    expect(query.bfsNearest(tile, REACH, (near) => marked.has(near))).toBe(expected);
  });
});

it("sends a boat from the nearest land, even if it was conquered in the same tick", () => {
  const isles = drawRows(40, 8, (x, y) => {
    if (y < 2 || y > 5) return "~";
    return x < 4 ? "r" : x >= 36 ? "b" : x >= 24 && x < 28 ? "." : "~";
  });
  const { game, players } = testGame({ map: isles, players: { red: {}, blue: {} } });
  const query = game.singleton(SpatialQuery);
  const departure = () => game.x(query.closestShoreByWater(players.red, game.ref(36, 3)) ?? 0);
  expect(departure()).toBeLessThan(4);
  // No tick passes between the two calls, so the first result is still cached. It must be dropped
  // because red's shores differ: x = 27 is 9 tiles from the goal, x = 3 is 33.
  for (let y = 2; y < 6; y++) players.red.conquer(game.ref(27, y));
  expect(departure()).toBe(27);
});
