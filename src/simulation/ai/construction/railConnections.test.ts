/*
 * Builds cities with stations for three countries in a row, then checks the weights that
 * buildReachableStations gives and the scores computed from them.
 */
import { expect, it } from "vitest";
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import { TrainStationExecution } from "../../execution/rail/TrainStationExecution";
import type { Player } from "../../model/Player";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { buildReachableStations, computeConnectivityScore } from "./railConnections";

it("rates stations by their pay, and counts one station of each cluster in range", () => {
  const { game, players, tick } = testGame({
    map: drawRows(300, 4, (x) => "rfs"[Math.floor(x / 100)]),
    players: {
      red: { type: PlayerType.Nation, gold: 10n ** 9n },
      friend: { gold: 10n ** 9n },
      stranger: { gold: 10n ** 9n },
    },
  });
  const { red, friend, stranger } = players;
  red.createAllianceRequest(friend)?.accept();
  const build = (owner: Player, x: number) => {
    const city = owner.buildUnit(UnitType.City, game.ref(x, 1));
    game.addExecution(new TrainStationExecution(city));
  };
  build(red, 10);
  build(friend, 115);
  build(friend, 131);
  build(stranger, 250);
  tick(2);

  const weights = () => buildReachableStations(game, friend).map(({ weight }) => weight);
  expect(weights()).toEqual([1, 25 / 35, 10 / 35, 10 / 35]);
  // The embargo stops trade, so the stranger's 25 / 35 drops out of the friend's list.
  stranger.addEmbargo(friend, false);
  expect(weights()).toEqual([1, 10 / 35, 10 / 35]);

  const stations = buildReachableStations(game, red);
  const score = (x: number) => computeConnectivityScore(game, game.ref(x, 1), stations);
  // From 60, red's city and both of the friend's are in range, but the friend's share a cluster
  // and count once. At 115, the city on the tile is too near and the one at 131 counts. At 120,
  // both are too near.
  expect([score(60), score(115), score(120), score(240)]).toEqual([1 + 10 / 35, 1, 0, 0]);
});
