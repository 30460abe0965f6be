/*
 * Checks where units may be placed and what the build menu offers, on small drawn maps. Most maps
 * have a single row, so a tile's number is its column and the difference of two numbers is their
 * distance. canBuild answers with the tile where the unit would appear, which may differ from the
 * tile asked for, or with false. A result of 0 is therefore a success: it names the first tile.
 */
import { describe, expect, it } from "vitest";
import { buildableTypesWithTransport, GameMode, UnitType } from "../../../protocol/vocabulary";
import { drawRows, plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";

const rich = { gold: 1_000_000_000n };

describe("structures", () => {
  it("are at least 15 tiles apart, also from those of other players", () => {
    const { players } = testGame({
      map: drawRows(60, 1, (x) => (x < 40 ? "r" : "b")),
      players: { red: rich, blue: rich },
    });
    const { red, blue } = players;
    // A city that is still under construction keeps others away too.
    blue.buildUnit(UnitType.City, 45).setUnderConstruction(true);
    // Tile 30 is exactly 15 from the city at 45, while 31 would be only 14 away.
    expect(red.canBuild(UnitType.City, 35)).toBe(30);
    expect(red.canBuild(UnitType.City, 45)).toBe(false);
    red.buildUnit(UnitType.Factory, 22);
    // The factory at 22 blocks 8 to 36 and the city at 45 blocks the rest of red's land from 31
    // on. The free tiles up to 7 are too far from 35 to be found.
    expect(red.validStructureSpawnTiles(35)).toEqual([]);
    // The nearest tile comes first. Tile 7 is 15 away from the factory.
    expect(red.validStructureSpawnTiles(10)).toEqual([7, 6, 5, 4, 3, 2, 1, 0]);
  });

  it("need gold, a living player and an enabled unit type", () => {
    const disabledUnits = [UnitType.Factory];
    const { players } = testGame({
      map: ["rrrp"],
      players: { red: rich, poor: { gold: 124_999n }, dead: rich },
      config: { disabledUnits },
    });
    // The dead player has gold but no land on the map. The poor one is 1 gold short of the 125,000
    // for a first city.
    const { red, poor, dead } = players;
    expect(red.canBuildUnitType(UnitType.City)).toBe(true);
    expect(red.canBuildUnitType(UnitType.Factory)).toBe(false);
    expect(poor.canBuildUnitType(UnitType.City)).toBe(false);
    expect(dead.canBuildUnitType(UnitType.City)).toBe(false);
    // Warheads are exempt from the need for a living player.
    expect(dead.canBuildUnitType(UnitType.MIRVWarhead)).toBe(true);
    expect(() => red.buildUnit(UnitType.Factory, 1)).toThrow(
      "Attempted to build disabled unit Factory at tile 1 by player red",
    );
  });
});

it("ports appear on the coast, warships and trade ships in ports", () => {
  const { players } = testGame({ map: ["rrrrr~~~~~"], players: { red: rich } });
  const { red } = players;
  expect(red.canBuild(UnitType.Warship, 9)).toBe(false);
  // The port moves from tile 1 to the coast at 4. Once it stands there, a second one finds no
  // room.
  expect(red.canBuild(UnitType.Port, 1)).toBe(4);
  red.buildUnit(UnitType.Port, 4);
  expect(red.canBuild(UnitType.Port, 1)).toBe(false);
  expect(red.canBuild(UnitType.Warship, 9)).toBe(4);
  expect(red.canBuild(UnitType.Warship, 2)).toBe(false);
  expect(red.canBuild(UnitType.TradeShip, 4)).toBe(4);
  // Trade ships need the port's own tile, not one nearby.
  expect(red.canBuild(UnitType.TradeShip, 3)).toBe(false);
});

it("warships appear only in ports on the same sea", () => {
  // Land from 4 to 15 separates two seas, so the port at 4 touches only the left one and the port
  // at 15 only the right one.
  const row = `~~~~${"r".repeat(12)}~~~~~~~~`;
  const { players } = testGame({ map: [row], players: { red: rich } });
  const { red } = players;
  red.buildUnit(UnitType.Port, 4);
  expect(red.canBuild(UnitType.Warship, 17)).toBe(false);
  red.buildUnit(UnitType.Port, 15);
  expect(red.canBuild(UnitType.Warship, 2)).toBe(4);
});

it("hasRoomNear agrees with canSpawnUnitType", () => {
  // Water at the top and a channel from x = 41 to 45 give ports a coast, and the cities leave gaps
  // of different sizes.
  const { game, players } = testGame({
    map: drawRows(90, 40, (x, y) => (y < 5 || (x > 40 && x < 46 && y < 35) ? "~" : "r")),
    players: { red: rich },
  });
  const { red } = players;
  for (const x of [12, 28, 60, 76]) {
    for (const y of [10, 22, 34]) red.buildUnit(UnitType.City, game.ref(x, y));
  }
  const land = [...red.tiles()].filter((_, i) => i % 7 === 0);
  for (const type of [UnitType.City, UnitType.Port]) {
    const roomy = land.filter((tile) => red.hasRoomNear(type, tile));
    expect(roomy).toEqual(land.filter((tile) => red.canSpawnUnitType(type, tile) !== false));
    // Both answers must occur, or the two methods could agree by always saying the same.
    expect(roomy.length).toBeGreaterThan(0);
    expect(roomy.length).toBeLessThan(land.length);
  }
});

describe("bombs", () => {
  it("start from the nearest silo with a loaded missile", () => {
    const { players } = testGame({ map: ["rrrrrrrrr..b"], players: { red: rich, blue: {} } });
    const { red } = players;
    // The silo at 8 is the closest to the target but unfinished, so the one at 4 is chosen until
    // it launches, and then the one at 0.
    const [far, near, unfinished] = [0, 4, 8].map((x) => red.buildUnit(UnitType.MissileSilo, x));
    unfinished.setUnderConstruction(true);
    expect(red.canBuild(UnitType.AtomBomb, 11)).toBe(4);
    near.launch();
    expect(red.canBuild(UnitType.AtomBomb, 11)).toBe(0);
    expect(red.canBuild(UnitType.MIRV, 11)).toBe(0);
    // Tile 9 belongs to nobody, which a MIRV can't target.
    expect(red.canBuild(UnitType.MIRV, 9)).toBe(false);
    far.launch();
    expect(red.canBuild(UnitType.AtomBomb, 11)).toBe(false);
  });

  it("can't hit team mates or their structures", () => {
    const { players } = testGame({
      map: drawRows(150, 1, (x) => (x < 10 ? "r" : x < 20 ? "m" : "b")),
      players: { red: { ...rich, team: "Red" }, mate: { team: "Red" }, blue: { team: "Blue" } },
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    });
    const { red, mate } = players;
    red.buildUnit(UnitType.MissileSilo, 0);
    mate.buildUnit(UnitType.City, 19);
    expect(red.canBuild(UnitType.AtomBomb, 15)).toBe(false);
    // Tile 49 is blue's, but 30 tiles from the mate's city at 19. One tile further an atom bomb is
    // allowed, while a hydrogen bomb reaches too far even there.
    expect(red.canBuild(UnitType.AtomBomb, 49)).toBe(false);
    expect(red.canBuild(UnitType.AtomBomb, 50)).toBe(0);
    expect(red.canBuild(UnitType.HydrogenBomb, 50)).toBe(false);
    // The distance to a team mate's city doesn't stop a MIRV aimed at blue's land.
    expect(red.canBuild(UnitType.MIRV, 49)).toBe(0);
    expect(red.canBuild(UnitType.AtomBomb, 5)).toBe(false);
  });
});

describe("the build menu", () => {
  it("offers a new structure and an upgrade of the nearest one", () => {
    const { players } = testGame({
      map: drawRows(40, 1, (x) => (x < 39 ? "r" : "b")),
      players: { red: { gold: 500_000n }, blue: {} },
    });
    const { red } = players;
    const city = red.buildUnit(UnitType.City, 10);
    // Tile 25 is the nearest with 15 tiles to the city at 10. The price is already that of a
    // second city.
    expect(red.buildableUnits(14, [UnitType.City, UnitType.DefensePost])).toEqual([
      {
        type: UnitType.City,
        canBuild: 25,
        canUpgrade: city.id(),
        cost: 250_000n,
        overlappingRailroads: [],
        ghostRailPaths: [],
      },
      expect.objectContaining({ type: UnitType.DefensePost, canBuild: 25, canUpgrade: false }),
    ]);
    red.upgradeUnit(city);
    // The first city cost 125,000 and the upgrade 250,000, which leaves 125,000 of 500,000.
    expect(red.gold()).toBe(125_000n);
    // An upgraded city counts as two, although it is one unit.
    expect(red.unitCount(UnitType.City)).toBe(2);
    expect(red.canUpgradeUnit(city)).toBe(false);
  });

  it("has only prices without a tile and before the match begins", () => {
    const setting = {
      map: plains(3, 3),
      players: { red: { ...rich, land: [0, 0, 3, 3] } },
    } as const;
    const running = testGame(setting).players.red.buildableUnits(null);
    // Tile 4 is the middle of red's own land, so it is the spawn phase that prevents building
    // here, not the place.
    const spawning = testGame({ ...setting, fromSpawnPhase: true }).players.red.buildableUnits(4);
    for (const menu of [running, spawning]) {
      expect(menu.map(({ type }) => type)).toEqual(buildableTypesWithTransport.types);
      expect(menu.every((entry) => entry.canBuild === false && !entry.canUpgrade)).toBe(true);
      expect(menu[0].cost).toBe(125_000n);
    }
  });
});
