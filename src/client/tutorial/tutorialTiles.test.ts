/*
 * Tests the tile searches on small maps drawn as text, one character for each tile. `findTiles`
 * runs all the searches on one map and gives their results as x and y, or null where a search
 * finds nothing.
 */
import { expect, it } from "vitest";
import { pageMatch } from "../render/testing/pageMatch";
import { findPlayerTile, findSeaTile, findTutorialSpawnTile } from "./tutorialTiles";

/** Gives the land marked "R" to the player, and returns the tiles that the page finds. */
function findTiles(map: string[]) {
  const {
    game: simulation,
    players,
    match,
    advance,
  } = pageMatch({ map, players: { red: {} } }, "red");
  // The land is conquered in the simulation, while the searches below read the page's own view of
  // the match.
  advance(() =>
    simulation.forEachTile((tile) => {
      if (map[simulation.y(tile)][simulation.x(tile)] === "R") players.red.conquer(tile);
    }),
  );
  const { game } = match;
  const place = (tile: number | null) => tile && [game.x(tile), game.y(tile)];
  return {
    free: place(findTutorialSpawnTile(game)),
    inland: place(findPlayerTile(game, game.myPlayer()!, false)),
    coastal: place(findPlayerTile(game, game.myPlayer()!, true)),
    sea: place(findSeaTile(game, game.myPlayer()!)),
  };
}

it("points to free land in the south-west, and to a player's coast", () => {
  // The spawn search covers columns 2 to 4 from row 1 on, as the map is 10 wide and 4 high. In row
  // 1 the player owns columns 2 and 3, so column 4 is the first free land.
  expect(findTiles(["..........", ".RRR......", "~~~R......", "~RR~......"])).toEqual({
    free: [4, 1],
    inland: [1, 1],
    coastal: [1, 1],
    sea: [1, 1],
  });
  // At a width of 5, only column 1 is searched, and from row 1 on it has only owned land and
  // water. The tile at [1, 1] has land on all sides, so the coast is found one row below.
  expect(findTiles([".....", ".R...", ".R..R", "~~RR~"])).toMatchObject({
    free: null,
    inland: [1, 1],
    coastal: [1, 2],
  });
  // Beside "=" a tile is coastal but not at the ocean, so the two searches differ.
  expect(findTiles(["=RR~"])).toMatchObject({ coastal: [1, 0], sea: [2, 0] });
  // Land without a coast gives its last tile.
  expect(findTiles([".RR.", "...."])).toMatchObject({ coastal: [2, 0], sea: null });
});
