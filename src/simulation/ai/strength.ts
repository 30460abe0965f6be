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
