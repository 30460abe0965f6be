/*
 * Tests which structure a nation orders next and where it puts it. `scene` sets up a drawn map
 * with red, the nation under test, and its neighbour blue, gives red structures and gold, and
 * returns `act`, which runs one decision and names the change. The table checks the priorities,
 * the next test upgrades on little land, and the last group asks `StructureSites` for tiles
 * directly.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, PlayerType, UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { drawRows } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { StructureBehavior } from "./StructureBehavior";
import { StructureSites } from "./StructureSites";

const { City, Port, Factory, DefensePost, MissileSilo, SAMLauncher } = UnitType;

interface Scene {
  map?: readonly string[];
  /** The levels of red's first structures. They are far from all places where red builds. */
  owned?: Partial<Record<UnitType, number>>;
  gold?: bigint;
  config?: Partial<GameConfig>;
  random?: SeededRandom;
  blue?: TestPlayer;
}

/**
 * Blue holds columns 0 to 9, red 10 to 139, and ocean fills the rest, so red has a coast for
 * ports.
 */
const coast = drawRows(150, 100, (x) => (x < 10 ? "b" : x < 140 ? "r" : "~"));
/** Red has no ocean shore, but a lake. */
const inland = drawRows(150, 100, (x, y) =>
  x < 5 || y < 5 || y >= 95 ? "=" : x < 140 ? "r" : "b",
);

function scene({
  map = inland,
  owned = {},
  gold = 1_000_000_000n,
  config,
  random = new SeededRandom(1),
  blue = { type: PlayerType.Nation, troops: 10 },
}: Scene) {
  // Red starts with far more gold than the scene asks for, so that the structures set up below can
  // be paid for.
  const { game, players, tick } = testGame({
    map,
    players: { red: { type: PlayerType.Nation, troops: 50_000, gold: 10n ** 12n }, blue },
    config,
  });
  const { red } = players;
  // Row 5, column 10 on the maps 150 tiles wide, which is red's upper left corner. Each further
  // type goes one tile to the right.
  let tile = 5 * 150 + 10;
  for (const type of Object.values(UnitType)) {
    const level = owned[type] ?? 0;
    if (level === 0) continue;
    const unit = red.buildUnit(type, tile++);
    while (unit.level() < level) unit.increaseLevel();
  }
  // Leaves red with exactly `gold`, whatever the structures above have cost.
  red.removeGold(red.gold() - gold);
  const behavior = new StructureBehavior(random, game, red);
  /** Runs red's behaviour. Returns the structure that red has built or upgraded. */
  const act = () => {
    const before = new Map(red.units().map((unit) => [unit, unit.level()]));
    const acted = behavior.handleStructures();
    // `handleStructures` only queues an execution, so the game has to advance before a change can
    // be seen.
    tick(2);
    const changes = red.units().flatMap((unit) => {
      const level = before.get(unit);
      if (level === undefined) return [`new ${unit.type()}`];
      return unit.level() > level ? [`larger ${unit.type()}`] : [];
    });
    // Ties the return value to the outcome: true must go with exactly one change, and false with
    // none.
    expect(changes).toHaveLength(acted ? 1 : 0);
    return changes[0];
  };
  return { game, red, blue: players.blue, act };
}

/**
 * Three cities allow floor(3 * 0.75) = 2 factories, which red already has. The shares of posts,
 * SAMs and silos round down to 0 and there is no coast for ports, so only a city is left to build.
 */
const threeCities = { [City]: 3, [Factory]: 2 };

describe("a nation builds", () => {
  const strong = { type: PlayerType.Nation, troops: 90_000 };
  // Six ports are the full share of eight cities, 8 * 0.75. On the coast, floor(8 * 0.75 * 0.33) =
  // 1 factory is planned beside them.
  const eight = { [City]: 8, [Port]: 6 };
  const noBombs = [UnitType.AtomBomb, UnitType.HydrogenBomb, UnitType.MIRV];

  // The two rows on saving share a border case. With three cities, the perceived cost of the next
  // is 1 + 3 = 4 times the real one, and at 1,000,000 gold red can just meet it. In the row on the
  // fourth silo, 40 cities would allow 8 silos, so it is the fixed maximum that stops red.
  it.each<[string, Scene, string | undefined]>([
    ["a city first", {}, "new City"],
    [
      "posts against stronger neighbours",
      { owned: { [City]: 4 }, blue: strong },
      "new Defense Post",
    ],
    ["no posts against weaker neighbours", { owned: { [City]: 4 } }, "new Factory"],
    ["ports on the coast", { map: coast, owned: { [City]: 8, [Port]: 5 } }, "new Port"],
    ["few factories if there are ports", { map: coast, owned: eight }, "new Factory"],
    ["then SAMs", { map: coast, owned: { ...eight, [Factory]: 1 } }, "new SAM Launcher"],
    [
      "then silos",
      { map: coast, owned: { ...eight, [Factory]: 1, [SAMLauncher]: 1 } },
      "new Missile Silo",
    ],
    [
      "no SAMs or silos if bombs are disabled",
      { map: coast, owned: { ...eight, [Factory]: 1 }, config: { disabledUnits: noBombs } },
      "new City",
    ],
    [
      "no fourth silo",
      { owned: { [City]: 40, [Factory]: 30, [SAMLauncher]: 8, [MissileSilo]: 3 } },
      "new City",
    ],
    ["nothing while it saves gold for bombs", { owned: threeCities, gold: 999_999n }, undefined],
    ["a city if it has enough gold besides", { owned: threeCities, gold: 1_000_000n }, "new City"],
  ])("%s", (_name, setting, expected) => {
    expect(scene(setting).act()).toBe(expected);
  });
});

it("upgrades structures if it has many on little land", () => {
  // Red has 40 * 30 = 1200 tiles. As 1200 / 1500 is 0.8, a single structure already counts as
  // dense. Blue's strip keeps red from the ocean, which rules out ports.
  const map = drawRows(60, 30, (x) => (x < 40 ? "r" : x < 45 ? "b" : "~"));
  const { red, act } = scene({ map, owned: { [City]: 1 } });
  // One city allows floor(0.75) = 0 factories, so the city grows. At level 2 the share is
  // floor(1.5) = 1, and the first factory has to be new because there is none to upgrade. After
  // that the city is next again.
  expect(act()).toBe("larger City");
  expect(act()).toBe("new Factory");
  expect(act()).toBe("larger City");
  expect(red.units(City)).toHaveLength(1);
});

describe("the tiles of new structures", () => {
  const blue = { type: PlayerType.Nation, troops: 90_000 };

  it.each([1, 2, 3, 4])("with random seed %i", (seed) => {
    const { game, red } = scene({
      owned: { [City]: 1 },
      blue,
      config: { difficulty: Difficulty.Hard },
    });
    const sites = new StructureSites(new SeededRandom(seed), game, red);
    // Seen from the border at column 140, the post has to lie well inside: the check below accepts
    // columns 95 to 123.
    const columnOf = (type: UnitType) => game.x(sites.structureSpawnTile(type) ?? 0);
    // The enemy's land begins at column 140. The city is in the upper left corner.
    expect(Math.abs(columnOf(DefensePost) - 109)).toBeLessThan(15);
    expect(columnOf(MissileSilo)).toBeLessThan(120);
    const launcher = sites.structureSpawnTile(SAMLauncher) ?? 0;
    // Squares are compared, so the launcher may be at most 70 tiles from the city it is to
    // protect.
    expect(game.euclideanDistSquared(launcher, red.units(City)[0].tile())).toBeLessThanOrEqual(
      70 * 70,
    );
  });
});
