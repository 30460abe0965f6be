/*
 * Checks where boats start and land, and which ports ships can reach, in small games on drawn
 * maps. Letters mark the land of the players, so the expected tiles can be read off the drawing.
 */
import { expect, it } from "vitest";
import { UnitType } from "../../protocol/vocabulary";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import {
  bestTransportShipSpawnTile,
  canSendBoat,
  portsInReach,
  targetTransportTile,
} from "./transportRoutes";

it("sends boats from shore to shore, if the player may attack", () => {
  const lands = "=rrrr~~~~~~bbbb~~~~...==aa";
  const { game, players } = testGame({
    map: ["~".repeat(26), "~".repeat(26), ...Array.from({ length: 8 }, () => lands)],
    players: { red: { troops: 1000, gold: 10n ** 9n }, blue: {}, ally: {} },
  });
  const { red, ally } = players;
  red.createAllianceRequest(ally)?.accept();
  const at = (x: number) => game.ref(x, 6);
  const home = at(4);

  expect(targetTransportTile(game, at(12))).toBe(at(11));
  expect(canSendBoat(game, red, at(2))).toBe(false);
  expect(canSendBoat(game, red, at(12))).toBe(home);
  // Blue's land blocks the direct way, so the boat goes round it through the two upper rows and
  // starts at red's top row.
  expect(canSendBoat(game, red, at(20))).toBe(game.ref(4, 2));
  expect(canSendBoat(game, red, at(25))).toBe(false);
  // The tile itself is not on a shore. `canSendBoat` succeeds above because it first picks a
  // landing tile.
  expect(bestTransportShipSpawnTile(game, red, at(20))).toBeNull();

  for (let boat = 0; boat < 3; boat++) red.buildUnit(UnitType.TransportShip, home, { troops: 1 });
  expect(canSendBoat(game, red, at(12))).toBe(false);
});

it("starts boats at a headland, not in the bay beside it", () => {
  const { game, players } = testGame({
    map: drawRows(200, 100, (x, y) => (x + (y % 7) < 20 ? "r" : "~")),
    players: { red: {} },
  });
  // For y = 10, the headland (19, 7) is 131 + 3 = 134 steps away, as is the shore (16, 10) in the
  // bay. The headland must win this tie.
  const starts = [10, 50, 90].map((y) =>
    bestTransportShipSpawnTile(game, players.red, game.ref(150, y)),
  );
  expect(starts).toEqual([7, 49, 91].map((y) => game.ref(19, y)));
});

it("a port at the sea is reached by sea, even with a pond behind it", () => {
  const { game, players } = testGame({
    map: drawRows(40, 20, (x, y) => (x >= 12 ? "~" : x >> 1 === 4 && y >> 1 === 5 ? "=" : "r")),
    players: { red: { gold: 10n ** 9n } },
  });
  const port = players.red.buildUnit(UnitType.Port, game.ref(11, 10));
  // Makes sure that the pond really is a second body of water.
  expect(game.isLake(game.ref(9, 10))).toBe(true);
  expect(portsInReach(game, game.ref(30, 10), [port])).toEqual([port]);
});
