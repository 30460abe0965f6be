import type { Team } from "../../protocol/vocabulary";
import type { Attack } from "../model/Attack";
import type { Player } from "../model/Player";

export function troopsOf(attacks: readonly Attack[]): number {
  let troops = 0;
  for (const attack of attacks) troops += attack.troops();
  return troops;
}

/** With the troops that are out on attacks. */
export function strengthOf(player: Player): number {
  return player.troops() + troopsOf(player.outgoingAttacks());
}

/** The first of those with the most land. */
export function largest(players: readonly Player[]): Player | null {
  let best: Player | null = null;
  for (const player of players) {
    if (best === null || player.numTilesOwned() > best.numTilesOwned()) best = player;
  }
  return best;
}

/** What each team owns together, and who of it owns the most. */
export function landOfTeams(
  players: readonly Player[],
): Map<Team, { tiles: number; largest: Player }> {
  const teams = new Map<Team, { tiles: number; largest: Player }>();
  for (const player of players) {
    const team = player.team();
    if (team === null) continue;
    const side = teams.get(team);
    const tiles = player.numTilesOwned();
    if (side === undefined) {
      teams.set(team, { tiles, largest: player });
      continue;
    }
    side.tiles += tiles;
    if (tiles > side.largest.numTilesOwned()) side.largest = player;
  }
  return teams;
}
