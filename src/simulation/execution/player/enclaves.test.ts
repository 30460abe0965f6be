import { describe, expect, it } from "vitest";
import { PlayerType } from "../../../protocol/vocabulary";
import { TileSet } from "../../board/TileSet";
import { testGame } from "../../testing/testGame";
import { cedeEnclaves } from "./enclaves";

// Red holds the south, and a pocket in the land of blue and green.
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

describe("a pocket of land", () => {
  it("falls to the neighbour with the most contact", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    cedeEnclaves(game, players.red);
    expect(game.owner(game.ref(3, 2))).toBe(players.blue);
    expect(players.red.numTilesOwned()).toBe(18);
    expect(players.red.largestClusterBoundingBox).toMatchObject({
      min: { x: 0, y: 6 },
      max: { x: 8, y: 6 },
    });
  });

  it("falls to the one who attacks with the most troops", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    players.blue.createAttack(players.red, 10, null, new TileSet());
    players.green.createAttack(players.red, 20, null, new TileSet());
    cedeEnclaves(game, players.red);
    expect(game.owner(game.ref(3, 2))).toBe(players.green);
  });

  it("stays if only friends surround it, unless its owner has left", () => {
    const { game, players } = testGame({ map: pocket, players: settings });
    for (const friend of [players.blue, players.green]) {
      players.red.createAllianceRequest(friend);
      friend.createAllianceRequest(players.red);
    }
    cedeEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(22);
    players.red.markDisconnected(true);
    cedeEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(18);
  });

  it.each([
    ["a lake", pocket.map((row, y) => (y === 2 ? "bbbr=gggg" : row))],
    ["the edge of the map", pocket.slice(2)],
  ])("stays if it touches %s", (_, map) => {
    const { game, players } = testGame({ map, players: settings });
    const before = players.red.numTilesOwned();
    cedeEnclaves(game, players.red);
    expect(players.red.numTilesOwned()).toBe(before);
  });
});

describe("a whole country", () => {
  it("falls with its gold to the one who encloses it", () => {
    const { game, players } = testGame({
      map: ["bbbbb", "bbrbb", "brrrb", "bbbbb"],
      players: { red: { gold: 500n, type: PlayerType.Bot }, blue: {} },
    });
    cedeEnclaves(game, players.red);
    expect(players.red.isAlive()).toBe(false);
    expect(players.blue.gold()).toBe(500n);
  });

  it.each([
    ["two enclose it", ["bbbgg", "bbrgg", "brrrg", "bbbgg"]],
    ["it has free land beside it", ["bbbbb", "bbr.b", "brrrb", "bbbbb"]],
    ["it has a coast", ["bbbbb~", "bbrbb~", "brrrr~", "bbbbb~"]],
  ])("stands if %s", (_, map) => {
    const { game, players } = testGame({ map, players: settings });
    cedeEnclaves(game, players.red);
    expect(players.red.isAlive()).toBe(true);
  });
});
