/*
 * Changes tiles on small drawn maps and checks that owners, border sets, fallout and packed
 * updates agree afterwards. Tiles are numbered row by row from 0, so with four columns tile 5 is
 * the second of the second row.
 */
import { describe, expect, it } from "vitest";
import { testGame } from "../testing/testGame";

describe("Territory", () => {
  it("updates both borders when a tile changes its owner, and tells the page", () => {
    const { game, players, tick } = testGame({
      map: ["rrrb", "rrrb", "rrrb"],
      players: { red: {}, blue: {} },
    });
    const { red, blue } = players;
    expect([...red.borderTiles()]).toEqual([2, 6, 10]);

    tick();
    // Drops the updates of the setup, so the words read below come from the conquest alone.
    game.drainPackedTileUpdates();
    blue.conquer(5);
    expect(game.owner(5)).toBe(blue);
    expect(red.tiles().has(5)).toBe(false);
    expect(red.lastTileChange()).toBe(game.ticks());
    // Tile 5 has the neighbours 4, 6, 1 and 9, visited in this order. Tile 6 is in the border set
    // already, so 4, 1 and 9 are appended.
    expect([...red.borderTiles()]).toEqual([2, 6, 10, 4, 1, 9]);
    expect([...blue.borderTiles()]).toEqual([3, 7, 11, 5]);
    const [tile, word] = game.drainPackedTileUpdates();
    // The low 12 bits of the second word hold the owner's small id, the high 16 bits the terrain.
    expect([tile, word & 4095, word >>> 16]).toEqual([5, blue.smallID(), game.terrainByte(5)]);
    expect(game.drainPackedTileUpdates()).toHaveLength(0);
  });

  it("removes fallout when a player takes the tile", () => {
    const { game, players } = testGame({ map: ["r.~"], players: { red: {} } });
    game.setFallout(1, true);
    game.drainPackedTileUpdates();
    // The tile has fallout already, so this reports nothing.
    game.setFallout(1, true);
    expect(game.drainPackedTileUpdates()).toHaveLength(0);
    players.red.conquer(1);
    expect(game.hasFallout(1)).toBe(false);

    players.red.relinquish(1);
    game.queueWaterConversion(1);
    expect(game.hasFallout(1)).toBe(true);
  });

  it("turns land into water at the end of the tick, unless a player took it", () => {
    const { game, players, tick } = testGame({
      map: ["r..~", "r..~"],
      players: { red: {} },
      config: { waterNukes: true },
    });
    game.queueWaterConversion(2);
    game.queueWaterConversion(6);
    // Tile 6 gets an owner while its conversion is waiting, and must stay land.
    players.red.conquer(6);
    tick();
    expect(game.isOcean(2)).toBe(true);
    expect(game.isLand(6)).toBe(true);
    const words = [...game.drainPackedTileUpdates()];
    // The words come in pairs of tile and state, so the tiles are at even positions.
    expect(words.filter((_, index) => index % 2 === 0)).toContain(2);
  });

  it("counts players as alive while they own land", () => {
    const { game, players } = testGame({ map: ["r."], players: { red: {}, blue: {} } });
    const { red, blue } = players;
    expect(game.players()).toEqual([red]);
    blue.conquer(0);
    expect(game.players()).toEqual([blue]);
    blue.relinquish(0);
    expect(game.players()).toEqual([]);
  });

  it("refuses changes that would make the map invalid", () => {
    const { game, players } = testGame({ map: ["r.~"], players: { red: {} } });
    expect(() => players.red.conquer(2)).toThrow("cannot conquer water");
    expect(() => game.relinquish(1)).toThrow("Cannot relinquish tile because it is unowned");
    expect(() => game.setFallout(0, true)).toThrow("cannot set fallout, tile 0 has owner");
    expect(() => game.queueWaterConversion(0)).toThrow("tile 0 has owner");
  });
});
