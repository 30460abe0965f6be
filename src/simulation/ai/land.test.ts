/*
 * Checks the land depth and the random choice of territory tiles on small drawn maps, with fixed
 * seeds so that each run sees the same maps and draws.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { closestTileTo } from "../board/geometry";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { landDepth } from "./landDepth";
import { randTerritoryTileArray } from "./randTerritoryTile";

it("measures how deep inside a country a tile lies", () => {
  const random = new SeededRandom(1);
  const { game, players } = testGame({
    map: drawRows(40, 30, (x, y) => (x > 2 && y < 28 && !random.chance(60) ? "r" : "~")),
    players: { red: {} },
  });
  const border = players.red.borderTiles();
  for (const tile of players.red.tiles()) {
    // The expected depth comes from a direct search over the whole border, capped at the same
    // limit of 4.
    const distance = closestTileTo(game, border, tile)[1];
    expect(landDepth(game.map(), tile, 4)).toBe(Math.min(4, distance));
  }
});

it("finds random tiles of any player's land", () => {
  // `scattered` owns just the two opposite corners, `big` the rows from 91 down except one corner,
  // and `gone` nothing.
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
