/*
 * Checks where players may spawn and how much land they get. The first group places players at a
 * chosen tile, including a second choice, taken land, invalid tiles and team areas. The second
 * leaves the tile to the seeded random search and fills a map until no room is left. Several tests
 * call `findSpawnPlacement` directly to see the reason for a refusal; the others run a
 * `SpawnExecution` and look at the land that results.
 */
import { describe, expect, it } from "vitest";
import { GameMode, PlayerType, TeamName } from "../../../protocol/vocabulary";
import { circleFilter } from "../../board/geometry";
import { createGame } from "../../match/createGame";
import { PlayerInfo } from "../../model/PlayerInfo";
import { drawnMaps, drawRows, plains } from "../../testing/drawnMaps";
import { testConfig } from "../../testing/testConfig";
import { testGame } from "../../testing/testGame";
import { SpawnExecution } from "./SpawnExecution";
import { findSpawnPlacement } from "./spawnPlacement";

/**
 * None of these is a tile of a map: negative, fractional, too large, not a number and infinite.
 */
const badTiles = [-1, 0.5, 1e9, Number.NaN, Number.POSITIVE_INFINITY];

describe("a chosen spawn", () => {
  it("gets the free land of a disc, even around water", () => {
    const { game, players, begin, tick } = testGame({
      map: drawRows(20, 20, (x, y) => (x === 10 && y === 10 ? "=" : ".")),
      players: { red: {} },
      fromSpawnPhase: true,
    });
    begin(new SpawnExecution("game", players.red.info(), game.ref(10, 10)));
    tick();
    // A complete disc has 52 tiles, and the water in the centre is left out.
    expect(players.red.numTilesOwned()).toBe(51);
    expect(players.red.spawnTile()).toBe(game.ref(10, 10));
  });

  it.each([
    { type: PlayerType.Human, gets: "a whole disc", tiles: 52 },
    { type: PlayerType.Nation, gets: "only the land outside its last disc", tiles: 16 },
  ])("can be changed: a $type gets $gets", ({ type, tiles }) => {
    const { game, players, begin, tick } = testGame({
      map: plains(30, 20),
      players: { red: { type } },
      fromSpawnPhase: true,
    });
    const settle = (x: number) => {
      begin(new SpawnExecution("game", players.red.info(), game.ref(x, 10)));
      tick();
    };
    settle(10);
    settle(12);
    // The disc is eight rows high, so a move by two tiles uncovers two new tiles per row, 16 in
    // all. The nation loses its old 52 tiles and may not reuse the 36 that overlap.
    expect(players.red.numTilesOwned()).toBe(tiles);
    // Thirteen tiles further on, the discs no longer overlap, so both types get a complete one.
    settle(25);
    expect(players.red.numTilesOwned()).toBe(52);
    tick();
    // The player has one `PlayerExecution`, even after several spawns.
    expect(game.executions()).toHaveLength(1);
  });

  it("is refused without free land and on invalid tiles", () => {
    const { game, players } = testGame({
      map: plains(12, 12),
      players: { red: {}, blue: { land: [0, 0, 12, 12] } },
      fromSpawnPhase: true,
    });
    // Tile 70 is x 10, y 5 on a map 12 tiles wide, and blue owns it.
    for (const tile of [70, ...badTiles]) {
      const placement = findSpawnPlacement(game, "game", players.red.info(), tile);
      expect(placement).toEqual({ ok: false, reason: "invalid_footprint" });
    }
  });

  it("must be in the team's spawn area if the map has one", () => {
    const info = new PlayerInfo("red", PlayerType.Human, "client", "red");
    const other = new PlayerInfo("blue", PlayerType.Human, "client2", "blue");
    // The areas cover x 0 to 19 and x 40 to 59, with a strip between them that belongs to neither
    // team.
    const west = { x: 0, y: 0, width: 20, height: 20 };
    const game = createGame({
      humans: [info, other],
      nations: [],
      config: testConfig({ gameMode: GameMode.Team, playerTeams: 2 }),
      teamSpawnAreas: { 2: [west, { ...west, x: 40 }] },
      ...drawnMaps(plains(60, 20)),
    });
    expect(game.player("red").team()).toBe(TeamName.Red);
    // Invalid tiles get this reason too, because the area is tested before the footprint.
    for (const tile of [game.ref(20, 10), ...badTiles]) {
      const placement = findSpawnPlacement(game, "game", info, tile);
      expect(placement).toEqual({ ok: false, reason: "out_of_team_area" });
    }
    // Only the centre has to be inside the area. The disc around x 19 reaches beyond it.
    expect(findSpawnPlacement(game, "game", info, game.ref(19, 10)).ok).toBe(true);
    const random = findSpawnPlacement(game, "game", other);
    // A refusal would make the value `false`, which fails the comparison as well.
    expect(random.ok && game.x(random.spawn.center)).toBeGreaterThanOrEqual(40);
  });
});

describe("a random spawn", () => {
  // Sends 40 bots to 100 columns of land in a single tick. With 30 tiles between spawns there is
  // no room for all of them.
  const crowd = () => {
    const match = testGame({
      map: drawRows(150, 150, (x) => (x < 50 ? "~" : ".")),
      fromSpawnPhase: true,
    });
    const infos = Array.from(
      { length: 40 },
      (_, i) => new PlayerInfo(`bot ${i}`, PlayerType.Bot, null, `bot${i}`),
    );
    match.begin(...infos.map((info) => new SpawnExecution("game", info)));
    match.tick();
    return match.game;
  };

  it("has a complete disc of free land, far from all other players", () => {
    const game = crowd();
    const settled = game.players();
    // Enough players must have settled for the comparison of pairs to mean something, yet some
    // must be left over for the refusal below.
    expect(settled.length).toBeGreaterThan(5);
    expect(settled.length).toBeLessThan(40);
    for (const player of settled) {
      const spot = player.spawnTile() ?? 0;
      // Searches the disc again from the spawn tile. An equal size shows that no tile was missing
      // or taken.
      expect(player.numTilesOwned()).toBe(game.bfs(spot, circleFilter(spot, 4, true)).size);
      for (const other of settled) {
        if (other === player) continue;
        expect(game.manhattanDist(spot, other.spawnTile() ?? 0)).toBeGreaterThanOrEqual(30);
      }
    }
    const unplaced = game.allPlayers().find((player) => !player.hasSpawned());
    expect(unplaced && findSpawnPlacement(game, "game", unplaced.info())).toEqual({
      ok: false,
      reason: "auto_placement_exhausted",
    });
  });

  it("can be close to other players if a human finds no other tile", () => {
    const game = crowd();
    const late = new PlayerInfo("late", PlayerType.Human, "client", "late");
    const placement = findSpawnPlacement(game, "game", late);
    // Only the distance rule is relaxed for humans. The disc must still be complete and free.
    expect(placement.ok && placement.spawn.tiles).toHaveLength(52);
    expect(placement.ok && placement.spawn.tiles.some((tile) => game.hasOwner(tile))).toBe(false);
  });

  it("is the same in every run", () => {
    const spots = () =>
      crowd()
        .players()
        .map((player) => player.spawnTile());
    // Both lists come from separate games. The search is seeded with the player's ID and the
    // game's ID, which are equal in both.
    expect(spots()).toEqual(spots());
  });

  it("can't be changed in a match with random spawns", () => {
    const { game, players, begin, tick } = testGame({
      map: plains(40, 40),
      players: { red: {} },
      config: { randomSpawn: true },
      fromSpawnPhase: true,
    });
    begin(new SpawnExecution("game", players.red.info()));
    tick();
    const spot = players.red.spawnTile();
    begin(new SpawnExecution("game", players.red.info(), game.ref(20, 20)));
    tick();
    // Without this, two missing spawn tiles would compare as equal below.
    expect(spot).toBeDefined();
    expect(players.red.spawnTile()).toBe(spot);
  });
});
