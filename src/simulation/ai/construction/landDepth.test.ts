/*
 * Checks landDepth, which searches outwards from the tile, against the plain method of measuring
 * the distance to each border tile, on a map with random holes.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import { closestTileTo } from "../../board/geometry";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { landDepth } from "./landDepth";

it("counts the steps from a tile to its owner's border", () => {
  const random = new SeededRandom(1);
  const { game, players } = testGame({
    map: drawRows(40, 30, (x, y) => (x > 2 && y < 28 && !random.chance(60) ? "r" : "~")),
    players: { red: {} },
  });
  const border = players.red.borderTiles().toArray();
  // Red also touches the map's top and right edges, which must not count as a border.
  for (const tile of players.red.tiles()) {
    const distance = closestTileTo(game, border, tile)[1];
    expect(landDepth(game.map(), tile, 4)).toBe(Math.min(4, distance));
  }
});
