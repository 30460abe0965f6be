/*
 * Checks the match statistics through small sequences of recorded events. Each test builds its own
 * game, so no counts carry over.
 */
import { expect, it } from "vitest";
import { PlayerType, UnitType } from "../../protocol/vocabulary";
import { testGame } from "../testing/testGame";

function match() {
  const { game, players } = testGame({
    map: ["."],
    players: { human: {}, other: {}, nation: { type: PlayerType.Nation } },
  });
  return { ...players, stats: game.stats() };
}

it("counts whole amounts for both sides of an attack", () => {
  const { human, other, stats } = match();
  stats.attack(human, other, 123.9);
  stats.attackCancel(human, other, 200);
  // 123.9 is cut to 123, and cancelling 200 leaves 123 - 200 = -77 for both sides. Only the
  // attacker also gets the cancelled amount as a third counter.
  expect(stats.stats()).toEqual({
    "human-client": { attacks: [-77n, 0n, 200n] },
    "other-client": { attacks: [0n, -77n] },
  });
});

it("makes each list just long enough for its last counter", () => {
  const { human, nation, stats } = match();
  stats.unitCapture(human, UnitType.City);
  stats.unitBuild(human, UnitType.Shell);
  stats.bombIntercept(human, UnitType.MIRVWarhead, 3);
  stats.goldWar(human, nation, 70n);
  stats.boatCapturedTrade(human, 5n);
  // Unused positions before the last counter are filled with zeros. Building a shell leaves no
  // entry.
  expect(stats.getPlayerStats(human)).toEqual({
    units: { city: [0n, 0n, 1n] },
    bombs: { mirvw: [0n, 0n, 3n] },
    conquests: [0n, 1n],
    gold: [0n, 70n, 0n, 5n],
    boats: { trade: [0n, 0n, 1n] },
  });
});

it("keeps no record of players without a client, but counts their MIRVs", () => {
  const { nation, stats } = match();
  stats.bombLaunch(nation, UnitType.MIRV);
  stats.betray(nation);
  // The match total counts the launch although the nation has no record.
  expect(stats.numMirvsLaunched()).toBe(1n);
  expect(stats.getPlayerStats(nation)).toBeUndefined();
  expect(stats.stats()).toEqual({});
});
