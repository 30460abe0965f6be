/*
 * Checks random tile choice for a large territory, a thinly scattered one and an empty one.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { randTerritoryTileArray } from "./randTerritoryTile";

it("finds random tiles of any player's land", () => {
  // The scattered player owns two opposite corners, so its box is the whole map. Random tries hit
  // 2 of 22,500 tiles and mostly fail, which tests the fallback.
  const { players, game } = testGame({
    map: drawRows(150, 150, (x, y) => (x === y && x % 149 === 0 ? "s" : y > 90 ? "b" : ".")),
    players: { big: {}, scattered: {}, gone: {} },
  });
  const draw = (name: keyof typeof players) =>
    randTerritoryTileArray(new SeededRandom(5), game, players[name], 10);
  expect(draw("big").map((tile) => game.owner(tile))).toEqual(Array(10).fill(players.big));
  expect(new Set(draw("scattered"))).toEqual(new Set(players.scattered.tiles()));
  expect(draw("gone")).toEqual([]);
});
