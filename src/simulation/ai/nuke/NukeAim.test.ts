/*
 * Tests where a nation drops an atom or hydrogen bomb on a long strip of land, mostly along one
 * row so that distances are differences of columns. Each case sets up a scene, adds structures or
 * earlier bombs, and then compares the chosen column or the exact score. The expected columns show
 * how the rules change with the difficulty.
 */
import { describe, expect, it } from "vitest";
import { Difficulty, GameMode, PlayerType, UnitType } from "../../../protocol/vocabulary";
import { drawRows } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { type BombType, type Launch, NukeAim } from "./NukeAim";

const { Easy, Medium, Hard, Impossible } = Difficulty;
const { AtomBomb, HydrogenBomb, City, MissileSilo, SAMLauncher } = UnitType;
const gold = 10n ** 10n;

interface Scene {
  difficulty: Difficulty;
  type?: BombType;
  others?: Record<string, TestPlayer>;
  isTeamGame?: boolean;
}

/** Red's silo is in the west. Blue's land goes from column 100 to the coast at column 300. */
function scene({ difficulty, type = AtomBomb, others = {}, isTeamGame = false }: Scene) {
  const { game, players } = testGame<string>({
    map: drawRows(400, 100, (x) => (x < 300 ? "." : "~")),
    players: {
      red: { type: PlayerType.Nation, gold, team: "Red", land: [0, 0, 20, 100] },
      blue: { gold, team: "Blue", land: [100, 0, 200, 100] },
      ...others,
    },
    config: isTeamGame ? { difficulty, gameMode: GameMode.Team, playerTeams: 2 } : { difficulty },
  });
  const { red, blue } = players;
  const at = (x: number, y = 50) => game.ref(x, y);
  red.buildUnit(MissileSilo, at(10));
  // Every aim gets this same array, so a launch pushed later counts in the next call.
  const sent: Launch[] = [];
  // Silos and structures are read when the object is created, so a new one is needed after a test
  // builds something.
  const aim = () => new NukeAim(game, red, blue, type, sent);
  /** The column that red chooses from `columns`, or null. */
  const best = (...columns: number[]) => {
    const found = aim().findBest(columns.map((x) => at(x)));
    return found && game.x(found.tile);
  };
  return { game, players, blue, at, sent, aim, best };
}

describe("the target tile of a bomb", () => {
  // On Easy the blast may touch blue's land only, which rules out both the coast and the western
  // border. On Hard unowned tiles are allowed, and 280 beats 120 because of its city.
  it.each([
    [Easy, null, null],
    [Hard, 280, 280],
  ])("on %s near the coast: %s, and near unowned land: %s", (difficulty, coast, border) => {
    const { blue, at, best } = scene({ difficulty });
    blue.buildUnit(City, at(280));
    expect(best(280)).toBe(coast);
    expect(best(280, 120)).toBe(border);
    expect(best(150)).toBe(150);
  });

  // The blast around column 120 reaches into green's land, which ends at column 99. In team games
  // the land of enemies is allowed too.
  it("is never near the land of a third player, except in team games", () => {
    const others = { green: { land: [60, 0, 40, 100] } } as const;
    expect(scene({ difficulty: Hard, others }).best(120)).toBe(null);
    expect(scene({ difficulty: Hard, others, isTeamGame: true }).best(120)).toBe(120);
  });

  it("is rated by the structures near it, the length of the flight and earlier bombs", () => {
    const { blue, at, sent, aim, best } = scene({ difficulty: Hard });
    const city = blue.buildUnit(City, at(150));
    blue.buildUnit(MissileSilo, at(250));
    city.increaseLevel();
    // The city has level 2, so it is worth 2 * 25,000, and the silo in column 10 is 140 tiles
    // away. That gives 45,800 against 42,800 for the silo in column 250.
    expect(aim().nukeTileScore(at(150))).toBe(50_000 - 30 * 140);
    expect(aim().nukeTileScore(at(250))).toBe(50_000 - 30 * 240);
    expect(best(200, 250, 150)).toBe(150);
    // Column 160 is close enough to 150 for the penalty of an earlier bomb, but not to 250.
    sent.push({ tick: 0, tile: at(160), type: AtomBomb });
    expect(best(200, 250, 150)).toBe(250);
  });

  it("is outside the range of SAM launchers, depending on the difficulty", () => {
    // Easy ignores the launcher. Medium keeps 50 tiles away from it, and 210 is 60 away. Hard also
    // tests the flight path, and neither column passes.
    for (const [difficulty, near, far] of [
      [Easy, 150, 210],
      [Medium, null, 210],
      [Hard, null, null],
    ] as const) {
      const { blue, at, best } = scene({ difficulty });
      blue.buildUnit(SAMLauncher, at(150));
      expect(best(150)).toBe(near);
      expect(best(210)).toBe(far);
    }
  });

  // At 65 tiles the launcher still covers the centre of the blast and adds nothing. At 75 it does
  // not, yet it is inside the blast, so its 100,000 count.
  it("is better if the blast hits SAM launchers whose range does not reach it", () => {
    const { blue, at, aim } = scene({ difficulty: Impossible, type: HydrogenBomb });
    blue.buildUnit(SAMLauncher, at(200));
    expect(aim().nukeTileScore(at(265))).toBe(0);
    expect(aim().nukeTileScore(at(275))).toBe(100_000 - 30 * 265);
  });

  it("is never where a team mate's bomb will fall", () => {
    const others = { mate: { team: "Red", gold, land: [20, 0, 10, 100] } } as const;
    const { players, at, best } = scene({ difficulty: Medium, others, isTeamGame: true });
    // The bomb is in the game as a unit but not in `sent`. The two inner radii together span the
    // 24 tiles to column 174, but not the 25 to column 175.
    players.mate.buildUnit(AtomBomb, at(25), { targetTile: at(150) });
    expect([best(174), best(175)]).toEqual([null, 175]);
  });
});
