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
