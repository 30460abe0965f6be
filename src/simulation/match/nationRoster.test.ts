/*
 * Checks how many nations a match gets under different settings, that their ids and names are
 * unique, and how difficulties are shared among them. The rosters come from a made-up map with ten
 * nations and a fixed seed.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../protocol/match/gameConfig";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  GameType,
  HumansVsNations,
} from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import { testStartInfo } from "../testing/testMatch";
import {
  assignDifficultyTiers,
  countDifficultyTiers,
  nationDifficultyTiers,
} from "./difficultyTiers";
import { createNationRoster } from "./nationRoster";

/**
 * The x of each nation is the number in its name, so a test can tell whether a name and its
 * coordinates stayed together.
 */
const onMap = Array.from({ length: 10 }, (_, i) => ({
  name: `Land ${i}`,
  coordinates: [i, 2 * i] as const,
}));
const paid = { gameType: GameType.Public, entryFee: 5 };
const againstNations = { gameMode: GameMode.Team, playerTeams: HumansVsNations } as const;

/**
 * There are 7 humans and 10 nations on the map, so the resulting count shows which rule was
 * applied.
 */
function roster(config: Partial<GameConfig>) {
  const { config: all } = testStartInfo([], { nations: "default", ...config });
  return createNationRoster(all, onMap, 7, new SeededRandom(1));
}

describe("the nations of a match", () => {
  // The second case shows that disabled nations win over a match against nations. On the compact
  // public map, a quarter of 10 is 2.5, rounded down to 2.
  it.each<[string, Partial<GameConfig>, number]>([
    ["all nations of the map", {}, 10],
    ["none", { nations: "disabled", ...againstNations }, 0],
    ["the chosen number", { nations: 3 }, 3],
    ["all on a compact map in singleplayer", { gameMapSize: GameMapSize.Compact }, 10],
    [
      "a quarter on a compact public map",
      { gameType: GameType.Public, gameMapSize: GameMapSize.Compact },
      2,
    ],
    ["one for each human with an entry fee", paid, 7],
    ["all with a guaranteed prize", { ...paid, guaranteedWinnerNetPrize: 1 }, 10],
    [
      "one for each human who plays against them",
      { gameType: GameType.Public, ...againstNations },
      7,
    ],
  ])("are %s", (_, config, count) => {
    const nations = roster(config);
    expect(nations).toHaveLength(count);
    expect(new Set(nations.map(({ playerInfo }) => playerInfo.id)).size).toBe(count);
  });

  it("include generated nations with unique names if the map has too few", () => {
    const nations = roster({ nations: 400 });
    expect(new Set(nations.map(({ playerInfo }) => playerInfo.name)).size).toBe(400);
    const settled = nations.filter(({ spawnCell }) => spawnCell !== undefined);
    // The nations of the map come first, in random order, and the 390 generated ones after them
    // have no spawn cell.
    expect(settled).toEqual(nations.slice(0, 10));
    for (const { spawnCell, playerInfo } of settled) {
      expect(playerInfo.name).toBe(`Land ${spawnCell?.x}`);
    }
  });
});

describe("difficulty tiers", () => {
  // For 18 nations the exact shares are 7.2, 5.4, 3.6 and 1.8. Rounded down they make 16, and the
  // two left over go to the last two tiers, which lost 0.6 and 0.8. A negative number counts as 0.
  it.each([
    [-1, 0, 0, 0, 0],
    [1, 1, 0, 0, 0],
    [3, 1, 1, 1, 0],
    [5, 2, 2, 1, 0],
    [6, 2, 2, 1, 1],
    [13, 5, 4, 3, 1],
    [18, 7, 5, 4, 2],
  ])("are distributed over %i nations", (nations, ...counts) => {
    expect([...countDifficultyTiers(nations).values()]).toEqual(counts);
  });

  it("rise in the order of the ids", () => {
    const tiers = assignDifficultyTiers(["b", "a", "c"]);
    expect(Object.fromEntries(tiers)).toEqual({
      a: Difficulty.Easy,
      b: Difficulty.Medium,
      c: Difficulty.Hard,
    });
  });

  it("are high in hard matches against nations, unless the start info sets them", () => {
    const isHard = {
      isCompact: false,
      isRandomSpawn: false,
      isCrowded: false,
      isHardNations: true,
    };
    const start = testStartInfo([], { ...againstNations, publicGameModifiers: isHard });
    const ids = ["a", "b", "c", "d", "e"];
    const [hard, impossible] = [Difficulty.Hard, Difficulty.Impossible];
    // 60% of five nations are 3 hard ones, and the other 2 are impossible.
    expect([...nationDifficultyTiers(start, ids).values()]).toEqual([
      hard,
      hard,
      hard,
      impossible,
      impossible,
    ]);
    const given = { ...start, nationDifficultyTiers: { a: Difficulty.Easy } };
    // Given tiers are taken as they are: the ids b to e are not filled in.
    expect([...nationDifficultyTiers(given, ids)]).toEqual([["a", Difficulty.Easy]]);
  });
});
