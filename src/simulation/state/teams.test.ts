/*
 * Tests how teams are named and filled, and which team a late player gets. The first two groups
 * call the functions directly with bare player infos. The last one adds players to a running
 * match, so it also covers the way the game uses these rules.
 */
import { describe, expect, it } from "vitest";
import {
  Duos,
  GameMode,
  HumansVsNations,
  PlayerType,
  Quads,
  type Team,
  type TeamCountConfig,
  TeamName,
} from "../../protocol/vocabulary";
import { PlayerInfo } from "../model/PlayerInfo";
import { testGame } from "../testing/testGame";
import { assignTeams, teamNames } from "./teams";

/**
 * The name also serves as client id and id, so the name decides the results that are derived from
 * an id.
 */
const player = (name: string, type = PlayerType.Human) => new PlayerInfo(name, type, name, name);

describe("teamNames", () => {
  // Nine players in pairs need 5 teams, as 4.5 is rounded up. Three players in fours would need 1,
  // which is raised to 2. Seven teams use up the colours, so eight get numbers.
  it.each<[TeamCountConfig, number, Team[]]>([
    [Duos, 9, ["Red", "Blue", "Yellow", "Green", "Purple"]],
    [Quads, 3, ["Red", "Blue"]],
    [HumansVsNations, 9, ["Humans", "Nations"]],
    [7, 0, ["Red", "Blue", "Yellow", "Green", "Purple", "Orange", "Teal"]],
    [8, 0, ["Team 1", "Team 2", "Team 3", "Team 4", "Team 5", "Team 6", "Team 7", "Team 8"]],
  ])("%s with %i players", (setting, participants, names) => {
    expect(teamNames(setting, participants)).toEqual(names);
  });

  it("refuses a single team", () => {
    expect(() => teamNames(1, 5)).toThrow("Too few teams: 1");
  });
});

describe("assignTeams", () => {
  it("keeps clans together, and kicks members who don't fit into the team", () => {
    // The tag in small letters counts as the same clan, which makes four members.
    const clan = ["[ABC] a", "[ABC] b", "[ABC] c", "[abc] d"].map((name) => player(name));
    const singles = [player("e"), player("f")];
    // Six players in two teams give a limit of three. The clan goes to Red although "e" is first
    // in the list, and its fourth member is kicked while Blue still has room.
    const assigned = assignTeams([singles[0], ...clan, singles[1]], ["Red", "Blue"]);
    // Comparing the entries as a list checks their order as well, because a map keeps the order of
    // insertion.
    expect([...assigned]).toEqual([
      [clan[0], "Red"],
      [clan[1], "Red"],
      [clan[2], "Red"],
      [clan[3], "kicked"],
      [singles[0], "Blue"],
      [singles[1], "Blue"],
    ]);
  });

  it("assigns nations after all other players, always in the same order", () => {
    const nations = ["n1", "n2", "n3", "n4"].map((name) => player(name, PlayerType.Nation));
    const all = [...nations, player("a"), player("b")];
    const assigned = [...assignTeams(all, ["Red", "Blue"])];
    expect(assigned.slice(0, 2).map(([info]) => info.name)).toEqual(["a", "b"]);
    // Nations are shuffled, so they are compared as a set. The last check of this test makes sure
    // that a second call shuffles them in the same way.
    expect(new Set(assigned.slice(2).map(([info]) => info))).toEqual(new Set(nations));
    expect(assigned.filter(([, team]) => team === "Red")).toHaveLength(3);
    expect([...assignTeams(all, ["Red", "Blue"])]).toEqual(assigned);
  });
});

describe("players who join a running team game", () => {
  it("get the bots' team if they are bots, or else a team that depends on their id", () => {
    const { players } = testGame({
      map: ["."],
      players: { bot: { type: PlayerType.Bot }, late: { type: PlayerType.Nation } },
      config: { gameMode: GameMode.Team, playerTeams: 3 },
    });
    expect(players.bot.team()).toBe(TeamName.Bot);
    // The exact team follows from a hash of the id, so any of the three is accepted.
    expect(["Red", "Blue", "Yellow"]).toContain(players.late.team());
  });
});
