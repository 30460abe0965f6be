/*
 * Tests the pure helpers behind the profile: level progress, titles of achievements and tiers, and
 * the grouping of solo medals. Only the titles need the page, so that test alone installs the
 * English texts.
 */
import { afterEach, expect, test } from "vitest";
import english from "../../../../public/lang/en.json";
import type { AchievementInfo } from "../../../protocol/services/profile";
import { Difficulty } from "../../../protocol/vocabulary";
import { stubPageTexts } from "../../foundation/testing/stubPageTexts";
import { flattenTranslations } from "../../i18n/translationTables";
import { levelProgressPercent } from "./ProfileLevelRing";
import { achievementTitle, publicTierTitle } from "./profileTexts";
import { groupMedals } from "./soloMedals";

/**
 * Stays undefined for tests without page texts, hence the optional call in the cleanup.
 */
let page: ReturnType<typeof stubPageTexts> | undefined;
afterEach(() => page?.remove());

// Level 2 runs from 100 to 400 XP, so 250 is half of it. The last row lies beyond the end of level
// 3, at 900, and checks the upper limit.
test.each([
  [1, 50, 50],
  [2, 100, 0],
  [2, 250, 50],
  [3, 1000, 100],
])("level %i with %i XP is %i %% complete", (level, xp, percent) => {
  expect(levelProgressPercent(level, xp)).toBe(percent);
});

// Level 0 and missing parameters fall back to the achievement's own title. The event has no
// English title, so its Persian one is used even in English.
test.each([
  ["public", { tierId: "public_500" }, "Entry 500 · Squads (500 coins)"],
  ["level", { level: 10 }, "Level 10"],
  ["level", { level: 0 }, "own.title"],
  ["solo", { map: "Europe", difficulty: "Hard" }, "Europe · Hard"],
  ["event", { eventTitleFa: "جام", rank: 2 }, "جام: rank 2"],
  ["season", undefined, "own.title"],
])("an achievement of category %s with %j has the title %j", (category, tierParams, title) => {
  page = stubPageTexts("en", Object.fromEntries(flattenTranslations(english)));
  const achievement = { category, tierParams, titleKey: "own.title" } as AchievementInfo;
  expect(achievementTitle(achievement)).toBe(title);
  // A tier without a translated name keeps its id.
  expect(publicTierTitle("public_7")).toBe("public_7");
});

test("each map has the highest number of wins for each difficulty", () => {
  const medal = (map: string, difficulty: Difficulty, winCount: number) => ({
    map,
    difficulty,
    winCount,
  });
  const maps = groupMedals([
    medal("World", Difficulty.Easy, 5),
    medal("Asia", Difficulty.Hard, 0),
    medal("World", Difficulty.Easy, 3),
  ]);
  // The lower count of 3 came later and didn't replace the 5. A difficulty with no wins still has
  // an entry.
  expect([...maps].map(([map, wins]) => [map, ...wins])).toEqual([
    ["World", ["Easy", 5]],
    ["Asia", ["Hard", 0]],
  ]);
});
