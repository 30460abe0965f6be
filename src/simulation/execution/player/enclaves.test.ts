/*
 * Checks who receives the cut-off land of a player, and when it stays, on small drawn maps where a
 * letter marks the owner of a tile. The first group covers an enclave apart from the main land,
 * the second a player whose whole land is surrounded.
 */
import { describe, expect, it } from "vitest";
import { PlayerType } from "../../../protocol/vocabulary";
import { TileSet } from "../../board/TileSet";
import { testGame } from "../../testing/testGame";
import { handOverEnclaves } from "./enclaves";

// Red owns the south, and an enclave between blue and green.
const pocket = [
  "bbbbbgggg",
  "bbbbbgggg",
  "bbbrrgggg",
  "bbbrrgggg",
  "bbbbbgggg",
  "bbbbbgggg",
  "rrrrrrrrr",
  "rrrrrrrrr",
];

const settings = { red: {}, blue: {}, green: {} };

describe("an enclave", () => {
  it("goes to the neighbour with the longest common border", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    handOverEnclaves(game, players.red);
    // Blue touches the four enclave tiles on six sides, green on two.
    expect(game.owner(game.ref(3, 2))).toBe(players.blue);
    // Red had 22 tiles: 18 in the two southern rows and 4 in the enclave.
    expect(players.red.numTilesOwned()).toBe(18);
    // The box covers border tiles only. The bottom row touches no foreign land, so the box is one
    // row high.
    expect(players.red.largestClusterBoundingBox).toMatchObject({
      min: { x: 0, y: 6 },
      max: { x: 8, y: 6 },
    });
  });

  it("goes to the neighbour who attacks with the most troops", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    players.blue.createAttack(players.red, 10, null, new TileSet());
    players.green.createAttack(players.red, 20, null, new TileSet());
    // Green's 20 troops beat blue's 10, although blue has the longer border.
    handOverEnclaves(game, players.red);
    expect(game.owner(game.ref(3, 2))).toBe(players.green);
  });

  it("stays if only allies surround it, unless its owner is disconnected", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    for (const friend of [players.blue, players.green]) {
      players.red.createAllianceRequest(friend);
      // Requests in both directions make the two players allies.
      friend.createAllianceRequest(players.red);
    }
    handOverEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(22);
    players.red.markDisconnected(true);
    handOverEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(18);
  });

  // The lake replaces one enclave tile, and the cut map puts the enclave in its top row.
  it.each([
    ["a lake", pocket.map((row, y) => (y === 2 ? "bbbr=gggg" : row))],
    ["the edge of the map", pocket.slice(2)],
  ])("stays if it touches %s", (_, map) => {
    const { game, players } = testGame({ map, players: settings });
    const before = players.red.numTilesOwned();
    handOverEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(before);
  });
});

describe("the land of a player", () => {
  it("goes to the only player who surrounds it, with the player's gold", () => {
    const { game, players } = testGame({
      map: ["bbbbb", "bbrbb", "brrrb", "bbbbb"],
      players: { red: { gold: 500n, type: PlayerType.Bot }, blue: {} },
    });
    // Red's four tiles are one connected piece, so handing it over eliminates red and passes on
    // the gold.
    handOverEnclaves(game, players.red);
    expect(players.red.isAlive()).toBe(false);
    expect(players.blue.gold()).toBe(500n);
  });

  it.each([
    ["two players surround it", ["bbbgg", "bbrgg", "brrrg", "bbbgg"]],
    ["it borders unowned land", ["bbbbb", "bbr.b", "brrrb", "bbbbb"]],
    ["it has a coast", ["bbbbb~", "bbrbb~", "brrrr~", "bbbbb~"]],
  ])("stays if %s", (_, map) => {
    const { game, players } = testGame({ map, players: settings });
    handOverEnclaves(game, players.red);
    expect(players.red.isAlive()).toBe(true);
  });
});
