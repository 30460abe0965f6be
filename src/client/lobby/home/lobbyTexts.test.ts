/*
 * Checks the title and the countdown text of a public lobby. The setup supplies only three texts,
 * so the other texts are expected as their bare keys, which shows which one was picked. The cases
 * share one lobby and one config, and each copies them with its own changes.
 */
import { beforeEach, expect, test } from "vitest";
import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { GameMapType } from "../../../protocol/maps";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  GameType,
  HumansVsNations,
  type TeamCountConfig,
  Trios,
} from "../../../protocol/vocabulary";
import { stubPageTexts } from "../../foundation/testing/stubPageTexts";
import { countdownText, getLobbyTitle, secondsUntilStart } from "./lobbyTexts";

beforeEach(() => {
  const { remove } = stubPageTexts("en", {
    "mode_selector.teams_of": "{teamCount} teams of {playersPerTeam}",
    "mode_selector.teams_count": "{teamCount} teams",
    "public_lobby.teams_hvn_detailed": "{num} against {num}",
  });
  // Vitest runs the returned function after each test, so the stubbed texts do not stay for the
  // next one.
  return remove;
});

const gameConfig: GameConfig = {
  gameMap: GameMapType.Europe,
  difficulty: Difficulty.Medium,
  donateGold: false,
  donateTroops: false,
  gameType: GameType.Public,
  gameMode: GameMode.Team,
  gameMapSize: GameMapSize.Normal,
  nations: "default",
  bots: 400,
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
};
const lobby: PublicLobbyInfo = { gameID: "AbCd1234", numClients: 0, publicGameType: "public_10" };

// Without `maxPlayers`, the capacity falls back to `numClients`, which is 0 here, so those rows
// expect texts without player counts. With 30 players, 4 teams get 7 each, because 7.5 is rounded
// down.
test.each<[TeamCountConfig | undefined, number | undefined, string]>([
  [Trios, 30, "10 teams of 3"],
  [Trios, undefined, "mode_selector.teams_title"],
  [4, 30, "4 teams of 7"],
  [4, undefined, "4 teams"],
  [HumansVsNations, 20, "20 against 20"],
  [HumansVsNations, undefined, "public_lobby.teams_hvn"],
  [undefined, 30, ""],
])("a lobby with teams of %s for %s players has the title %s", (playerTeams, maxPlayers, title) => {
  const config = { ...gameConfig, playerTeams, maxPlayers };
  expect(getLobbyTitle({ ...lobby, gameConfig: config })).toBe(title);
});

test("shows the time until the start, and then why the match has not begun", () => {
  const now = 1_000_000;
  const textAt = (startsAt: number | undefined, changes: Partial<PublicLobbyInfo> = {}) => {
    const shown = { ...lobby, startsAt, ...changes };
    return countdownText(shown, secondsUntilStart(shown, now), 120);
  };
  // No start time gives the default of 120 seconds. 61,900 ms become 61 whole seconds, and a start
  // 5 seconds ago counts as 0 seconds left.
  expect(textAt(undefined)).toBe("2min 0s");
  expect(textAt(now + 61_900)).toBe("1min 1s");
  expect(textAt(now - 5000)).toBe("public_lobby.starting_game");
  const humans = { publicGameType: "public_3000", numClients: 1 } as const;
  expect(textAt(now - 5000, humans)).toBe("public_lobby.needs_two_players");
});
