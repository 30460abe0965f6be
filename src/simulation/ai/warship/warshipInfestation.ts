/*
 * Chooses a warship for a player to move against. A player without a team looks for a single enemy
 * with a large fleet, a team member for an enemy team whose fleets are large together. A random
 * number is drawn only if such an owner is found.
 */
import { type Team, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";

/** A random warship of an enemy who has too many of them, or null. */
export function findWarshipInfestation(
  game: Game,
  player: Player,
  random: SeededRandom,
): Unit | null {
  const enemies = game.players().filter((other) => other !== player && !player.isFriendly(other));
  const owner =
    player.team() === null ? findPlayerWithManyWarships(enemies) : findMemberOfLargeFleet(enemies);
  // Both searches return only owners with several warships, so `randElement` never gets an empty
  // list, on which it would throw.
  return owner === null ? null : random.randElement(warshipsOf(owner));
}

function warshipsOf(player: Player): readonly Unit[] {
  return player.units(UnitType.Warship);
}

function findPlayerWithManyWarships(enemies: readonly Player[]): Player | null {
  // Takes the first match in list order, not the largest fleet: 11 warships are enough, 10 are
  // not.
  return enemies.find((enemy) => warshipsOf(enemy).length > 10) ?? null;
}

/** If a team has too many warships, returns its member with the most. */
function findMemberOfLargeFleet(enemies: readonly Player[]): Player | null {
  const fleets = new Map<Team, { warships: number; largestOwner: Player }>();
  for (const enemy of enemies) {
    const team = enemy.team();
    if (team === null) continue;
    const warships = warshipsOf(enemy).length;
    const fleet = fleets.get(team);
    if (fleet === undefined) {
      fleets.set(team, { warships, largestOwner: enemy });
      continue;
    }
    fleet.warships += warships;
    // On a tie, the member found earlier stays the largest owner.
    if (warships > warshipsOf(fleet.largestOwner).length) fleet.largestOwner = enemy;
  }
  for (const { warships, largestOwner } of fleets.values()) {
    // Members with 6, 5 and 5 warships make 16, so the one with 6 is returned. Six members with 3
    // each make 18, but the team is passed over.
    if (warships > 15 && warshipsOf(largestOwner).length > 3) return largestOwner;
  }
  return null;
}
