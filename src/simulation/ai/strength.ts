import type { Team } from "../../protocol/vocabulary";
import type { Attack } from "../model/Attack";
import type { Player } from "../model/Player";

export function troopsOf(attacks: readonly Attack[]): number {
  let troops = 0;
  for (const attack of attacks) troops += attack.troops();
  return troops;
}

/** The player's troops, including those in attacks. */
export function strengthOf(player: Player): number {
  return player.troops() + troopsOf(player.outgoingAttacks());
}

/** The player with the most land, or the first of several. */
export function largest(players: readonly Player[]): Player | null {
  let best: Player | null = null;
  for (const player of players) {
    if (best === null || player.numTilesOwned() > best.numTilesOwned()) best = player;
  }
  return best;
}

/** The land of each team, and the team member with the most land. */
export function landOfTeams(
  players: readonly Player[],
): Map<Team, { tiles: number; largest: Player }> {
  const teams = new Map<Team, { tiles: number; largest: Player }>();
  for (const player of players) {
    const team = player.team();
    if (team === null) continue;
    const entry = teams.get(team);
    const tiles = player.numTilesOwned();
    if (entry === undefined) {
      teams.set(team, { tiles, largest: player });
      continue;
    }
    entry.tiles += tiles;
    if (tiles > entry.largest.numTilesOwned()) entry.largest = player;
  }
  return teams;
}
