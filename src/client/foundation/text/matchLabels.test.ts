/*
 * Checks the labels of matches, maps and teams against a small English table that each test
 * installs on a stubbed page. Texts absent from the table lead to the fallbacks, which several
 * expectations rely on. The page is removed after each test, so the next one starts with its own
 * texts.
 */
import { afterEach, describe, expect, it } from "vitest";
import { GameMapType } from "../../../protocol/maps";
import { Duos, GameMode, HumansVsNations } from "../../../protocol/vocabulary";
import { stubPageTexts } from "../testing/stubPageTexts";
import {
  publicGameModifierBadges,
  publicGameModifierBadgeTexts,
  teamColorName,
  teamModeLabel,
  translateMapName,
} from "./matchLabels";

const english = {
  "game_mode.ffa": "Free for all",
  "public_lobby.teams": "{num} teams",
  "public_lobby.players_per_team": "of {num}",
  "public_lobby.teams_hvn": "Humans vs Nations",
  "public_lobby.teams_hvn_detailed": "{num} Humans vs {num} Nations",
  "public_game_modifier.crowded": "Crowded",
  "public_game_modifier.starting_gold": "{amount} gold",
  "map.giantworldmap": "The Whole World",
  "team_colors.red": "Crimson",
};

let page: ReturnType<typeof stubPageTexts>;
afterEach(() => page.remove());

describe("the label of a match's mode", () => {
  const team = GameMode.Team;

  // In the third case, 12 players in Duos make 12 / 2 = 6 teams. Without a player limit no team
  // size is known, so the label ends after the number of teams.
  it.each([
    [{ gameMode: GameMode.FFA, playerTeams: 3, maxPlayers: 12 }, "Free for all"],
    [{ gameMode: team, playerTeams: 3, maxPlayers: 12 }, "3 teams of 4"],
    [{ gameMode: team, playerTeams: Duos, maxPlayers: 12 }, "6 teams of 2"],
    [{ gameMode: team, playerTeams: 3 }, "3 teams"],
    [{ gameMode: team, playerTeams: HumansVsNations, maxPlayers: 4 }, "4 Humans vs 4 Nations"],
    [{ gameMode: team, playerTeams: HumansVsNations }, "Humans vs Nations"],
  ] as const)("counts the teams: %o", (config, label) => {
    page = stubPageTexts("en", english);
    expect(teamModeLabel(config)).toBe(label);
  });

  it("uses a language's special word for small teams, if there is one", () => {
    page = stubPageTexts(
      "fa",
      { "public_lobby.teams_Duos": "{team_count} × تیم دو نفره" },
      english,
    );
    expect(teamModeLabel({ gameMode: team, playerTeams: Duos, maxPlayers: 12 })).toMatch(/^۶ ×/);
    // A number of teams reaches the same special word: 10 players in 5 teams are 2 each, the size
    // of Duos.
    expect(teamModeLabel({ gameMode: team, playerTeams: 5, maxPlayers: 10 })).toMatch(/^۵ ×/);
  });
});

it("lists the special rules of a lobby", () => {
  page = stubPageTexts("en", english);
  const modifiers = {
    isCompact: false,
    isRandomSpawn: false,
    isCrowded: true,
    isHardNations: false,
    startingGold: 5_000_000,
  };
  expect(publicGameModifierBadgeTexts(modifiers)).toEqual(["Crowded", "5M gold"]);
  // A starting gold of 0 counts as no rule, which leaves only the crowded badge.
  expect(publicGameModifierBadges({ ...modifiers, startingGold: 0 })).toHaveLength(1);
});

it("names maps and teams, whether or not they have a translation", () => {
  page = stubPageTexts("en", english);
  expect(translateMapName(GameMapType.GiantWorldMap)).toBe("The Whole World");
  expect(teamColorName("Red")).toBe("Crimson");
  // The table has no `team_colors.team 9`, so the name itself comes back.
  expect(teamColorName("Team 9")).toBe("Team 9");
});
