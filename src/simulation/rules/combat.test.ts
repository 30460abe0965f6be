/*
 * Checks with fixed numbers what an attack pays for one tile and how many tiles it may take per
 * tick. The tests build small matches and read the combat rules through `game.config()`. `battle`
 * is the shared setup for land that a player holds. Its `fight` calculates anew on each call, so a
 * test can change the match between two calls and compare the results.
 */
import { describe, expect, it } from "vitest";
import { GameMode, PlayerType, UnitType } from "../../protocol/vocabulary";
import { plains } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";

describe("attackLogic", () => {
  it("takes the same number of troops for unowned land from every attack", () => {
    const { game, players } = testGame({
      map: ["rg.^"],
      players: { red: {}, green: { type: PlayerType.Bot } },
    });
    const nobody = game.terraNullius();
    const losses = (player: typeof players.red, tile: number) =>
      game.config().attackLogic(game, 10_000, player, nobody, tile);
    // Plains have magnitude 80, and 80 / 5 = 16. The tile cost 2000 * 16.5 / 10000 = 3.3 is raised
    // to the lower limit of 5.
    expect(losses(players.red, 2)).toEqual({
      attackerTroopLoss: 16,
      defenderTroopLoss: 0,
      tilesPerTickUsed: 5,
    });
    // Bots pay a tenth of the magnitude instead of a fifth. Tile 3 is a mountain, so red pays 120
    // / 5 = 24 there.
    expect(losses(players.green, 2).attackerTroopLoss).toBe(8);
    expect(losses(players.red, 3).attackerTroopLoss).toBe(24);
  });

  /** Red attacks with 20000 troops; blue has 50000 on 500 tiles. */
  const battle = (redTiles = 1000) => {
    // Blue holds row 0 and red the rows below, so 1000 red tiles need 2 + 1 rows. `redTiles` must
    // be a multiple of 500 to give whole rows.
    const height = redTiles / 500 + 1;
    const match = testGame({
      map: plains(500, height),
      players: {
        red: { land: [0, 1, 500, height - 1], team: "Red" },
        blue: { land: [0, 0, 500, 1], troops: 50_000, team: "Blue" },
      },
    });
    const { red, blue } = match.players;
    const fight = () => match.game.config().attackLogic(match.game, 20_000, red, blue, 100);
    return { ...match, fight };
  };

  it("depends on the troops and the land of the defender", () => {
    const { attackerTroopLoss, defenderTroopLoss, tilesPerTickUsed } = battle().fight();
    // The troop ratio of 2.5 is capped at 2. The loss is half of 2 * 80 * 0.8 * 0.967 plus half of
    // 1.3 * 100 * 0.8.
    expect(attackerTroopLoss).toBeCloseTo(113.85, 2);
    expect(defenderTroopLoss).toBe(100);
    expect(tilesPerTickUsed).toBeCloseTo(7.97, 2);
  });

  it("gives very large attackers an advantage", () => {
    const { attackerTroopLoss, tilesPerTickUsed } = battle(200_000).fight();
    // With 200000 tiles the share is 0.5. The balance part of the loss shrinks to about 0.785 of
    // its value and the tile cost to 0.66, while the density part stays.
    expect(attackerTroopLoss).toBeCloseTo(100.53, 2);
    expect(tilesPerTickUsed).toBeCloseTo(5.26, 2);
  });

  it("counts only one of several defense posts of the defender", () => {
    const { game, players, fight } = battle();
    const open = fight();
    const post = (owner: typeof players.red, tile: number) => {
      owner.addGold(1_000_000n);
      owner.buildUnit(UnitType.DefensePost, tile);
    };
    post(players.red, 600);
    expect(fight()).toEqual(open);
    post(players.blue, 110);
    const defended = fight();
    expect(defended.attackerTroopLoss).toBeCloseTo(5 * open.attackerTroopLoss, 6);
    expect(defended.tilesPerTickUsed).toBeCloseTo(3 * open.tilesPerTickUsed, 6);
    // Tiles 90 and 110 both lie 10 tiles from the attacked tile 100, so a bonus that added up
    // would show here.
    post(players.blue, 90);
    expect(fight()).toEqual(defended);
    expect(game.unitCount(UnitType.DefensePost)).toBe(3);
  });

  it("takes the land of a disconnected team mate without losses", () => {
    const { game, players } = testGame({
      map: ["rb"],
      players: { red: { team: "Red" }, blue: { team: "Red" } },
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    });
    const { red, blue } = players;
    const loss = () => game.config().attackLogic(game, 1000, red, blue, 1).attackerTroopLoss;
    expect(loss()).toBeGreaterThan(0);
    // This sets the magnitude to 0, which is a factor in both parts of the loss.
    blue.markDisconnected(true);
    expect(loss()).toBe(0);
  });
});

describe("attackTilesPerTick", () => {
  it.each([
    ["a far stronger defender", 1_000_000, 0.03],
    ["a much weaker defender", 100, 1.5],
  ])("is limited against %s", (_case, defenderTroops, perBorderTile) => {
    const { game, players } = testGame({
      map: ["rb"],
      players: { red: {}, blue: { troops: defenderTroops } },
    });
    // The clamped ratio is 0.01 against 1000000 troops and 0.5 against 100. The factor 3 turns
    // these limits into 0.03 and 1.5.
    const speed = game.config().attackTilesPerTick(1000, players.blue, 10);
    expect(speed).toBeCloseTo(10 * perBorderTile, 9);
  });
});
