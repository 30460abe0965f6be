/*
 * Tests when a nation fires a MIRV and whom it picks. The first test runs the whole behaviour
 * through game ticks to cover the memory that nations share about recent targets. The others call
 * the target selectors directly on a small map, with tables that sit on both sides of the
 * thresholds for each difficulty.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { Player } from "../../model/Player";
import { constantRandom } from "../../testing/constantRandom";
import { plains } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { MirvBehavior } from "./MirvBehavior";
import { MirvTargets } from "./MirvTargets";

const { Bot, Human, Nation } = PlayerType;
const { Easy, Medium, Hard, Impossible } = Difficulty;

it("answers a MIRV with a MIRV, and other nations spare its target for 300 ticks", () => {
  const gold = 10n ** 9n;
  const { game, players, tick } = testGame({
    map: plains(300, 2),
    players: {
      red: { type: Nation, gold, land: [0, 0, 1, 1] },
      green: { type: Nation, gold, land: [1, 0, 1, 1] },
      blue: { gold, land: [250, 0, 50, 2] },
      human: { gold, land: [100, 0, 100, 2] },
    },
  });
  const { red, green, blue, human } = players;
  const behaviorOf = (player: Player) => {
    // The constant draw keeps the random refusal in `considerMIRV` from deciding the result.
    const random = constantRandom(0.99);
    return new MirvBehavior(random, game, player, new EmojiBehavior(random, game, player));
  };
  const [first, second] = [behaviorOf(red), behaviorOf(green)];
  // Tiles 0 and 1 belong to red and green, so both nations have a reason to answer blue.
  for (const targetTile of [0, 1]) blue.buildUnit(UnitType.MIRV, 299, { targetTile });
  // The human has 200 tiles and blue 100, but this MIRV flies to blue's land. Red must therefore
  // choose blue, although the human is larger.
  human.buildUnit(UnitType.MIRV, 100, { targetTile: 299 });
  // Without a silo the nation gives up before it looks for a target.
  expect(first.considerMIRV()).toBe(false);
  red.buildUnit(UnitType.MissileSilo, 0);
  green.buildUnit(UnitType.MissileSilo, 1);
  expect(first.considerMIRV()).toBe(true);
  // Red's order has already put blue into the shared record. The human holds a third of the land,
  // too little for the victory check, so green has no other target.
  expect(second.considerMIRV()).toBe(false);
  tick(2);
  const [answer] = red.units(UnitType.MIRV);
  expect(game.owner(answer.targetTile() ?? 0)).toBe(blue);
  // Removes the answer before it can land and change the map during the long wait.
  answer.delete(false);
  // Together with the 2 ticks above this makes 299, one short of the limit. The next tick makes
  // 300, and blue is a target again.
  tick(297);
  expect(second.considerMIRV()).toBe(false);
  tick();
  expect(second.considerMIRV()).toBe(true);
});

/**
 * Red is the nation that chooses. On this map of 100 tiles, a full row is a tenth of the land.
 */
function targetsOfRed(others: Record<string, TestPlayer>, config: Partial<GameConfig>) {
  const { game, players } = testGame<string>({
    map: plains(10, 10),
    players: { red: { type: Nation, team: "Red" }, ...others },
    config,
  });
  return { players, targets: new MirvTargets(game, players.red) };
}

describe("a player about to win", () => {
  // The limits for a single player are 0.75, 0.65, 0.55 and 0.4. Exactly 0.4 is enough on
  // Impossible, as the case with 4 rows shows.
  it.each([
    [Easy, 7, null],
    [Easy, 8, "leader"],
    [Medium, 7, "leader"],
    [Hard, 6, "leader"],
    [Impossible, 4, "leader"],
    [Impossible, 3, null],
  ] as const)("on %s with %i tenths of the land", (difficulty, rows, expected) => {
    const { targets } = targetsOfRed(
      { leader: { land: [0, 0, 10, rows] }, other: { land: [0, 9, 10, 1] } },
      { difficulty },
    );
    expect(targets.selectVictoryDenialTarget()?.id() ?? null).toBe(expected);
  });

  it("is the largest member of a team that is about to win", () => {
    // Blue's two members have 20 + 40 tiles, which just reaches the team limit of 0.6 on
    // Impossible.
    const { targets } = targetsOfRed(
      {
        mate: { team: "Red", land: [0, 0, 10, 1] },
        small: { team: "Blue", land: [0, 1, 10, 2] },
        large: { team: "Blue", land: [0, 3, 10, 4] },
      },
      { difficulty: Impossible, gameMode: GameMode.Team, playerTeams: 2 },
    );
    expect(targets.selectVictoryDenialTarget()?.id()).toBe("large");
  });
});

// Medium needs more than 10 cities and 1.3 times the next player: 9 * 1.3 = 11.7 is too much for
// 11 cities, 8 * 1.3 = 10.4 is not. On Impossible, 9 cities beat 7 * 1.15 = 8.05, but a bot is no
// valid target.
it.each([
  [Medium, Human, 10, 1, null],
  [Medium, Human, 11, 9, null],
  [Medium, Human, 11, 8, "leader"],
  [Impossible, Nation, 9, 7, "leader"],
  [Impossible, Bot, 9, 7, null],
] as const)(
  "on %s, the target is a %s with %i cities if the next player has %i: %s",
  (difficulty, type, most, second, expected) => {
    const gold = 10n ** 12n;
    const { players, targets } = targetsOfRed(
      { leader: { type, gold, land: [0, 0, 1, 1] }, other: { gold, land: [0, 1, 1, 1] } },
      { difficulty },
    );
    for (const [player, cities] of [
      [players.leader, most],
      [players.other, second],
    ] as const) {
      // One city of level n counts as n cities. Tile 0 does for both players because the selector
      // looks at counts, not places.
      const city = player.buildUnit(UnitType.City, 0);
      while (city.level() < cities) city.increaseLevel();
    }
    expect(targets.selectSteamrollStopTarget()?.id() ?? null).toBe(expected);
  },
);
