/*
 * Builds the texts that describe a public lobby: its countdown, how soon it opens and its title.
 * The result of `secondsUntilStart` goes into `countdownText`, where undefined and 0 mean
 * different things. The title comes from the game config and, if that sets no player limit, from
 * the number of players present.
 */
import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { GameMode, HumansVsNations } from "../../../protocol/vocabulary";
import { playersPerTeam, teamCount } from "../../foundation/text/matchLabels";
import { localNumber } from "../../foundation/text/numberTexts";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";

const usualLobbySeconds = 180;

/** Undefined for a lobby without a start time. `serverTime` is the current time in milliseconds. */
export function secondsUntilStart(
  { startsAt }: PublicLobbyInfo,
  serverTime: number,
): number | undefined {
  // A start time of 0 also counts as none. Because of the rounding, 900 ms before the start
  // already gives 0, and a start in the past stays at 0 instead of going negative.
  return startsAt ? Math.max(0, Math.floor((startsAt - serverTime) / 1000)) : undefined;
}

export function countdownText(
  lobby: PublicLobbyInfo,
  secondsLeft: number | undefined,
  defaultLobbyTime: number,
): string {
  if (secondsLeft === undefined) return formatDurationShort(defaultLobbyTime);
  if (secondsLeft > 0) return formatDurationShort(secondsLeft);
  // The start is due from here on. A `public_3000` lobby with fewer than two players says that it
  // needs more instead of announcing the start.
  const lacksOpponents = lobby.publicGameType === "public_3000" && lobby.numClients < 2;
  return translate(
    lacksOpponents ? "public_lobby.needs_two_players" : "public_lobby.starting_game",
  );
}

export function opensWithinText(defaultLobbyTime: number): string {
  // `||` also replaces 0, so a default time of 0 is shown as 180 seconds.
  const time = formatDurationShort(defaultLobbyTime || usualLobbySeconds);
  return translate("public_lobby.lobby_opens_up_to", { time });
}

/** The game mode and teams of a lobby. Empty if they are not known. */
export function getLobbyTitle({ gameConfig, numClients }: PublicLobbyInfo): string {
  if (gameConfig?.gameMode === GameMode.FFA) return translate("game_mode.ffa");
  if (!gameConfig?.playerTeams) return "";
  // An empty lobby without a limit has capacity 0, which leads to the titles without player counts
  // below.
  const capacity = gameConfig.maxPlayers ?? numClients;
  if (gameConfig.playerTeams === HumansVsNations) {
    return capacity
      ? translate("public_lobby.teams_hvn_detailed", { num: localNumber(capacity) })
      : translate("public_lobby.teams_hvn");
  }
  const teams = teamCount(gameConfig.playerTeams, capacity);
  const perTeam = playersPerTeam(gameConfig.playerTeams, capacity);
  // Trios at capacity 0 make no teams, so only a general title fits. A fixed count of 4 still
  // gives 4 teams, but with 0 players each, so its title leaves out the team size.
  if (teams === 0) return translate("mode_selector.teams_title");
  const params = { teamCount: localNumber(teams), playersPerTeam: localNumber(perTeam) };
  return translate(perTeam > 0 ? "mode_selector.teams_of" : "mode_selector.teams_count", params);
}
