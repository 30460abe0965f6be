import type { ClientInfo } from "../../../protocol/connection/lobby";
import {
  HumansVsNations,
  PlayerType,
  type Team,
  type TeamCountConfig,
  TeamName,
  teamSizes,
} from "../../../protocol/vocabulary";
import { PlayerInfo } from "../../../simulation/model/PlayerInfo";
import { assignTeams, teamNames } from "../../../simulation/state/teams";

export interface TeamPreview {
  team: Team;
  clients: ClientInfo[];
  /** How many players the team has room for. */
  size: number;
}

/** The teams of the match if it began now. Nations are only counted. */
export function previewTeams(
  clients: readonly ClientInfo[],
  nationCount: number,
  setting: TeamCountConfig,
): TeamPreview[] {
  if (setting === HumansVsNations) {
    return [
      { team: TeamName.Humans, clients: [...clients], size: clients.length },
      { team: TeamName.Nations, clients: [], size: nationCount },
    ];
  }
  const total = clients.length + nationCount;
  const teams = teamNames(typeof setting === "number" ? Math.max(2, setting) : setting, total);
  const share = Math.ceil(total / teams.length);
  const size = teamSizes.get(setting) ?? Math.max(1, share);
  const preview = new Map(teams.map((team) => [team, { team, clients: [] as ClientInfo[], size }]));

  const players = new Map(
    clients.map((client) => {
      const { username, clientID } = client;
      return [new PlayerInfo(username, PlayerType.Human, clientID, clientID), client];
    }),
  );
  for (const [player, team] of assignTeams([...players.keys()], teams, share)) {
    const client = players.get(player);
    // Members of a clan that is larger than a team may get no team.
    if (client) preview.get(team)?.clients.push(client);
  }
  return [...preview.values()];
}
