/*
 * Pins the rules of a match to concrete numbers: defaults for settings that are left out, unit
 * prices, and the formulas for trade, trains and SAM ranges. Settings are checked on a bare
 * `Config`, while prices need a running game, since they depend on what players have built, own or
 * launched. A change of balance in the rules is expected to show up here.
 */
import { describe, expect, it } from "vitest";
import { GameEnv, ServerConfig } from "../../protocol/site/serverConfig";
import { Difficulty, GameMode, GameType, PlayerType, UnitType } from "../../protocol/vocabulary";
import { plains } from "../testing/drawnMaps";
import { testConfig, testGameConfig } from "../testing/testConfig";
import { testGame } from "../testing/testGame";
import { Config } from "./Config";

describe("Config", () => {
  it("has default values for settings that the lobby left out", () => {
    const plain = testConfig();
    expect(plain.playerTeams()).toBe(0);
    expect(plain.spawnImmunityDuration()).toBe(50);
    expect(plain.hasExtendedSpawnImmunity()).toBe(false);
    expect(plain.goldMultiplier()).toBe(1);
    expect(plain.waterNukes()).toBe(false);
    expect(plain.numSpawnPhaseTurns()).toBe(100);
    expect(plain.percentageTilesOwnedToWin()).toBe(80);
    expect(plain.spawnNations()).toBe(false);
    expect(plain.boatMaxNumber()).toBe(3);

    // The duration of 51 is the smallest whole number that counts as extended, because the
    // comparison with 50 is strict.
    const chosen = testConfig({
      gameType: GameType.Public,
      gameMode: GameMode.Team,
      nations: "default",
      spawnImmunityDuration: 51,
      disabledUnits: [UnitType.TransportShip],
      instantBuild: true,
    });
    expect(chosen.numSpawnPhaseTurns()).toBe(300);
    expect(chosen.percentageTilesOwnedToWin()).toBe(95);
    expect(chosen.spawnNations()).toBe(true);
    expect(chosen.hasExtendedSpawnImmunity()).toBe(true);
    expect(chosen.boatMaxNumber()).toBe(0);
    expect(chosen.unitInfo(UnitType.SAMLauncher).constructionDuration).toBe(0);
  });

  it("has a theme only if the page provided one", () => {
    // The variable changes after the config was created, which proves that the theme is chosen at
    // each call and not stored.
    let darkMode = false;
    const config = new Config(new ServerConfig(GameEnv.Dev), testGameConfig(), {
      appearance: {
        userSettings: { darkMode: () => darkMode },
        lightTheme: "light",
        darkTheme: "dark",
      },
    });
    expect(config.theme()).toBe("light");
    darkMode = true;
    expect(config.theme()).toBe("dark");
    expect(() => testConfig().theme()).toThrow("userSettings is null");
  });

  it("returns the difficulty of a nation, by default that of the game", () => {
    const config = new Config(new ServerConfig(GameEnv.Dev), testGameConfig(), {
      nationDifficultyTiers: new Map([["northern", Difficulty.Impossible]]),
    });
    expect(config.nationAIDifficultyForNationId("northern")).toBe(Difficulty.Impossible);
    expect(config.nationAIDifficultyForNationId("southern")).toBe(Difficulty.Medium);
  });
});

describe("prices", () => {
  // Each test gets a fresh game, because building changes the prices. Red owns rows 0 to 29 and
  // blue rows 30 to 59, so the tiles used below lie on the land of their builder.
  const market = () =>
    testGame({
      map: plains(60, 60),
      players: {
        red: { land: [0, 0, 60, 30], gold: 100_000_000n },
        blue: { land: [0, 30, 60, 30], gold: 100_000_000n, type: PlayerType.Nation },
      },
    });

  it("rise with the units that a player built and still owns", () => {
    const { game, players } = market();
    const { red, blue } = players;
    const price = (type: UnitType) => game.unitInfo(type).cost(game, red);

    // The first price is taken with no city, and one more follows each of the four cities. It
    // doubles from 125_000n up to 1_000_000n, and the repeated last value shows the cap.
    const cities = [price(UnitType.City)];
    for (let i = 0; i < 4; i++) {
      red.buildUnit(UnitType.City, game.ref(i, 0));
      cities.push(price(UnitType.City));
    }
    expect(cities).toEqual([125_000n, 250_000n, 500_000n, 1_000_000n, 1_000_000n]);

    expect(price(UnitType.DefensePost)).toBe(50_000n);
    // Red now owns a post that it didn't build, and the price stays the same.
    red.captureUnit(blue.buildUnit(UnitType.DefensePost, game.ref(0, 40)));
    expect(price(UnitType.DefensePost)).toBe(50_000n);
    // Red has now built one post and lost it, but still owns the captured one. One built and one
    // owned are enough to raise the price, although they are different posts.
    red.buildUnit(UnitType.DefensePost, game.ref(0, 1)).delete();
    expect(price(UnitType.DefensePost)).toBe(100_000n);
  });

  it("count ports and factories together", () => {
    const { game, players } = market();
    // With two ports and no factory, the first factory already costs 500_000n, as a third city
    // would.
    players.red.buildUnit(UnitType.Port, game.ref(0, 0));
    players.red.buildUnit(UnitType.Port, game.ref(1, 0));
    expect(game.unitInfo(UnitType.Factory).cost(game, players.red)).toBe(500_000n);
  });

  it("rise for all players with every MIRV, except for humans with infinite gold", () => {
    const { game, players } = testGame({
      map: ["rb"],
      players: { red: {}, blue: { type: PlayerType.Nation } },
      config: { infiniteGold: true },
    });
    const { red, blue } = players;
    const price = (buyer: typeof red) => game.unitInfo(UnitType.MIRV).cost(game, buyer);
    expect(price(blue)).toBe(25_000_000n);
    // Recording the launch in the statistics is enough, no missile has to fly. Red's launch raises
    // blue's price by 15_000_000n, while red pays nothing itself.
    game.stats().bombLaunch(red, UnitType.MIRV);
    expect(price(blue)).toBe(40_000_000n);
    expect(price(red)).toBe(0n);
  });
});

describe("trade and trains", () => {
  // The table below is evaluated while the tests are being collected, so the config has to exist
  // by then and can't come from a `beforeAll`.
  const config = testConfig();

  // Some rows can be checked by hand: two factories give (2 + 10) * 18 = 216, and a SAM launcher
  // of level 3 reaches 150 - 480 / 8 = 90. The row for level 1 keeps the formula in step with the
  // separate constant for the default range.
  it.each([
    ["a voyage of no length", config.tradeShipGold(0), 6n],
    ["a voyage at the middle of the curve", config.tradeShipGold(300), 40_000n],
    ["a long voyage", config.tradeShipGold(1000), 99_999n],
    ["a ship on an empty sea", config.tradeShipSpawnRate(0, 0), 106],
    ["a ship among 300", config.tradeShipSpawnRate(0, 300), 500],
    ["a ship after four failures", config.tradeShipSpawnRate(4, 0), 21],
    ["a few ports", config.proximityBonusPortsNb(3), 3],
    ["many ports", config.proximityBonusPortsNb(13), 13 / 3],
    ["a stop at an ally's", config.trainGold("ally"), 35_000n],
    ["a stop at home", testConfig({ goldMultiplier: 0.1 }).trainGold("self"), 1000n],
    ["a train with two factories", config.trainSpawnRate(2), 216],
    ["a SAM launcher of the first level", config.samRange(1), config.defaultSamRange()],
    ["a SAM launcher of the third level", config.samRange(3), 90],
  ])("%s", (_case, actual, expected) => {
    expect(actual).toEqual(expected);
  });
});
