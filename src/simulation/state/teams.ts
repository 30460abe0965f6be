/*
 * Names the teams of a match and distributes players among them. `teamNames` turns the setting
 * into a list, which `assignTeams` fills before the match and `teamOfNewPlayer` draws from later.
 * Where a choice looks random, it comes from a hash of an id, so the same input gives the same
 * teams again.
 */
import { stringHash } from "../../protocol/textHash";
import {
  HumansVsNations,
  PlayerType,
  type Team,
  type TeamCountConfig,
  TeamName,
  teamSizes,
} from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import type { PlayerInfo } from "../model/PlayerInfo";

/**
 * The order matters, because a match with fewer teams takes them from the front: three teams are
 * Red, Blue and Yellow.
 */
const colourTeams = [
  TeamName.Red,
  TeamName.Blue,
  TeamName.Yellow,
  TeamName.Green,
  TeamName.Purple,
  TeamName.Orange,
  TeamName.Teal,
];

/** All teams except that of the bots. `participants` counts humans and nations. */
export function teamNames(setting: TeamCountConfig, participants: number): Team[] {
  if (setting === HumansVsNations) return [TeamName.Humans, TeamName.Nations];
  const count = typeof setting === "number" ? setting : teamCount(setting, participants);
  if (count < 2) throw new Error(`Too few teams: ${count}`);
  if (count <= colourTeams.length) return colourTeams.slice(0, count);
  return Array.from({ length: count }, (_, index) => `Team ${index + 1}`);
}

/**
 * Rounds up, so that nobody is left without a place: 5 players in teams of 2 give 3 teams, the
 * last with one member. There are at least two teams, even for very few players.
 */
function teamCount(size: TeamCountConfig, participants: number): number {
  const members = teamSizes.get(size);
  if (members === undefined) throw new Error(`Unknown TeamCountConfig ${size}`);
  return Math.max(2, Math.ceil(participants / members));
}

/**
 * Assigns players evenly to teams. Clans come first and stay together. Clan members who don't fit
 * into their team are "kicked". The match adds its players in the order of the result.
 */
export function assignTeams(
  players: readonly PlayerInfo[],
  teams: readonly Team[],
  maxTeamSize = Math.ceil(players.length / teams.length),
): Map<PlayerInfo, Team | "kicked"> {
  const assigned = new Map<PlayerInfo, Team | "kicked">();
  const sizes = new Array<number>(teams.length).fill(0);
  // Of equally small teams, the first in the list wins.
  const smallest = () => sizes.indexOf(Math.min(...sizes));

  const clans = new Map<string, PlayerInfo[]>();
  for (const player of players) {
    if (player.clan === null) continue;
    const members = clans.get(player.clan);
    if (members) members.push(player);
    else clans.set(player.clan, [player]);
  }
  // Large clans choose first, while the teams are still empty. Clans of equal size keep the order
  // in which they first appear.
  for (const members of [...clans.values()].sort((a, b) => b.length - a.length)) {
    // Chosen once for the whole clan. Choosing again for each member would split it up.
    const team = smallest();
    for (const member of members) {
      const hasRoom = sizes[team] < maxTeamSize;
      assigned.set(member, hasRoom ? teams[team] : "kicked");
      // Kicked members take no place, so they don't keep others out of the team.
      if (hasRoom) sizes[team]++;
    }
  }

  const withoutClan = players.filter((player) => player.clan === null);
  const isNation = (player: PlayerInfo) => player.playerType === PlayerType.Nation;
  const nations = withoutClan.filter(isNation);
  // The seed is the id of the first nation, so the order depends on the nations and their sequence
  // alone. Without nations there is no id to read, hence the check.
  const shuffledNations =
    nations.length === 0
      ? nations
      : new SeededRandom(stringHash(nations[0].id)).shuffleArray(nations);
  for (const player of [...withoutClan.filter((one) => !isNation(one)), ...shuffledNations]) {
    const team = smallest();
    assigned.set(player, teams[team]);
    // The size must grow before the next player is placed, or all of them would get the same team.
    sizes[team]++;
  }
  return assigned;
}

/** The team of a player who joins a running match. */
export function teamOfNewPlayer(player: PlayerInfo, teams: readonly Team[]): Team {
  if (player.playerType === PlayerType.Bot) return TeamName.Bot;
  // Depends on the id alone and ignores the sizes of the teams. The list must not be empty.
  return teams[stringHash(player.id) % teams.length];
}
