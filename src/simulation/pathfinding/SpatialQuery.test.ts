import { expect, it } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { manhattanFilter } from "../board/geometry";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { SpatialQuery } from "./SpatialQuery";

it("finds the same nearest tile everywhere as a walk over the map would", () => {
  const { game } = testGame({ map: drawRows(40, 30, () => ".") });
  const query = new SpatialQuery(game);
  const random = new SeededRandom(3);
  const isMarked = Array.from({ length: 40 * 30 }, () => random.chance(25));
  game.forEachTile((tile) => {
    const marked = [...game.bfs(tile, manhattanFilter(tile, 8))].filter((near) => isMarked[near]);
    const nearest = Math.min(...marked.map((near) => game.manhattanDist(tile, near)));
    const expected = marked.find((near) => game.manhattanDist(tile, near) === nearest) ?? null;
    expect(query.bfsNearest(tile, 8, (near) => isMarked[near])).toBe(expected);
  });
});
