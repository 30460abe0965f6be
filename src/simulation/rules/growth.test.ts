/*
 * Checks the rules for troops, gold and nuke losses in a tiny match with one player of each kind.
 * `match` builds a new one for each test and passes lobby settings through. The expected values
 * follow from the formulas, so a changed constant shows up here.
 */
import { describe, expect, it } from "vitest";
import { Difficulty, PlayerType, UnitType } from "../../protocol/vocabulary";
import { TileSet } from "../board/TileSet";
import { testGame } from "../testing/testGame";

/**
 * Red, the bot and the nation get one tile each. `late` has no letter on the map and so no land,
 * which leaves it the base maximum.
 */
const match = (config = {}) =>
  testGame({
    map: ["r.b.n"],
    players: {
      red: { gold: 1_000_000n },
      bot: { type: PlayerType.Bot },
      nation: { type: PlayerType.Nation },
      late: {},
    },
    config,
  });

describe("troops", () => {
  it("have a maximum that rises with land and cities", () => {
    const { game, players } = match({ difficulty: Difficulty.Easy });
    const max = game.config().maxTroops(players.red);
    expect(game.config().maxTroops(players.late)).toBe(100_000);
    // One tile gives 2 * (1 * 1000 + 50000) = 102000. On Easy, nations get half of that.
    expect(max).toBe(102_000);
    expect(game.config().maxTroops(players.bot)).toBe(max / 3);
    expect(game.config().maxTroops(players.nation)).toBe(max / 2);
    players.red.buildUnit(UnitType.City, 0);
    expect(game.config().maxTroops(players.red)).toBe(max + 250_000);
  });

  it("grow to the maximum, and fall to it at once from above", () => {
    const { game, players } = match();
    const { red } = players;
    const max = game.config().maxTroops(red);
    const increase = (troops: number) => {
      // Troops are set anew before each reading, so the calls don't influence each other.
      red.setTroops(troops);
      return game.config().troopIncreaseRate(red);
    };
    expect(increase(0)).toBe(10);
    expect(increase(max / 2)).toBeGreaterThan(increase(max - 1000));
    expect(increase(max)).toBe(0);
    // The result is capped at the maximum, so the whole surplus of 5000 goes in one tick.
    expect(increase(max + 5000)).toBe(-5000);

    // Troops in a running attack don't count. After the order to retreat they count as returning,
    // and a retreat from unowned land loses none, so all 5000 are surplus.
    const attack = red.createAttack(game.terraNullius(), 5000, null, new TileSet());
    expect(increase(max)).toBe(0);
    attack.orderRetreat();
    expect(increase(max)).toBe(-5000);
  });

  it("are almost unlimited with infinite troops, for humans only", () => {
    const { game, players } = match({ infiniteTroops: true });
    expect(players.red.troops()).toBe(1_000_000);
    // The nation keeps its usual start for Medium, which is the difficulty when the test sets
    // none.
    expect(players.nation.troops()).toBe(18_750);
    expect(game.config().maxTroops(players.red)).toBe(1_000_000_000);
    expect(game.config().maxTroops(players.nation)).toBeLessThan(1_000_000);
  });
});

describe("gold", () => {
  it("grows with the lobby's multiplier, and half as fast for bots", () => {
    const { game, players } = match({ goldMultiplier: 0.1, startingGold: 700 });
    expect(game.config().goldAdditionRate(players.red)).toBe(10n);
    expect(game.config().goldAdditionRate(players.bot)).toBe(5n);
    // The starting gold is read from `late`, because red has its own amount in the setup.
    expect(players.late.gold()).toBe(700n);
    expect(players.bot.gold()).toBe(0n);
  });
});

describe("nukeDeathFactor", () => {
  it("leaves a player's last troops alive only if the nuke is a warhead", () => {
    const config = match().game.config();
    // No land counts as one tile, so the loss is 5 * 1000 / 1. It can exceed the troops that the
    // player has.
    expect(config.nukeDeathFactor(UnitType.AtomBomb, 1000, 0, 100_000)).toBe(5000);
    expect(config.nukeDeathFactor(UnitType.MIRVWarhead, 3000, 10, 100_000)).toBe(0);
    // Of 53000 troops, 3000 are exempt. The other 50000 give an exponent of -2 * 50000 / 100000 =
    // -1.
    const loss = config.nukeDeathFactor(UnitType.MIRVWarhead, 53_000, 10, 100_000);
    expect(loss).toBeCloseTo(500 * (1 - 1 / Math.E), 9);
  });
});
