/*
 * Checks the rows of both tables against small matches whose land is drawn as a string, one letter
 * per tile. Both tests advance the match before they read the rows, and compare finished texts, so
 * ranking and formatting are covered together.
 */
import { expect, it } from "vitest";
import { GameMode, TeamName } from "../../../protocol/vocabulary";
import { pageMatch } from "../../render/testing/pageMatch";
import { leaderboardRows, type Ranking } from "./leaderboardRows";
import { teamStatsRows } from "./teamStatsRows";

/**
 * Reduces rows to texts such as "6 f", so that rank and order can be compared at a glance.
 */
const places = (rows: ReturnType<typeof leaderboardRows>) =>
  rows.map(({ position, name }) => `${position} ${name}`);

// The page belongs to "f", who is sixth by land. The player "x" has no land and therefore must not
// appear.
it("ranks living players, and always includes this page's player", () => {
  const { match, advance } = pageMatch(
    {
      map: ["aaaaaaabbbbbbcccccddddeeeffg.."],
      players: { a: {}, b: {}, c: {}, d: { gold: 9n }, e: {}, f: { gold: 5n }, g: {}, x: {} },
    },
    "f",
  );
  advance();
  const rank = (ranking: Partial<Ranking>) =>
    leaderboardRows(match.game, { key: "tiles", order: "desc", showTopFive: true, ...ranking });

  // With 2 tiles, "f" takes the last place from "e" but keeps the rank 6.
  expect(places(rank({}))).toEqual(["1 a", "2 b", "3 c", "4 d", "6 f"]);
  // Eight players joined, and "x" isn't alive.
  expect(places(rank({ showTopFive: false }))).toHaveLength(7);
  expect(places(rank({ order: "asc" }))).toEqual(["1 g", "2 f", "3 e", "4 d", "5 c"]);
  // Players with the same gold stay in the order in which they joined.
  expect(places(rank({ key: "gold" }))).toEqual(["1 d", "2 f", "3 a", "4 b", "5 c"]);
  // "a" owns 7 of 30 land tiles: 7 / 30 = 23.3%. The two tiles without an owner count as land.
  expect(rank({})[0].score).toBe("23.3%");
});

// "Team 9" joins first and has no land, so its last place comes from the sorting and not from the
// order of joining. Blue has 3 of 6 tiles and Red has 2.
it("lists a team without living players at the bottom", () => {
  const { match, advance } = pageMatch(
    {
      map: ["rrbbb."],
      players: {
        late: { team: "Team 9" },
        red: { team: TeamName.Red, gold: 3n },
        blue: { team: TeamName.Blue },
        bob: { team: TeamName.Blue },
      },
      config: { gameMode: GameMode.Team, playerTeams: 3 },
    },
    "red",
  );
  advance();
  expect(teamStatsRows(match.game)).toMatchObject([
    { teamName: TeamName.Blue, totalScoreStr: "50.0%", isMyTeam: false },
    { teamName: TeamName.Red, totalScoreStr: "33.3%", totalGold: "3", isMyTeam: true },
    { teamName: "Team 9", totalScoreStr: "0.0%", totalMaxTroops: "0" },
  ]);
});
