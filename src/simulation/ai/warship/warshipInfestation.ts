import { type Team, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";

/** One warship of whoever has too many of them in the player's eyes. */
export function findWarshipInfestation(
  game: Game,
  player: Player,
  random: SeededRandom,
): Unit | null {
  const enemies = game.players().filter((other) => other !== player && !player.isFriendly(other));
  const admiral = player.team() === null ? pirate(enemies) : admiralOfLargeFleet(enemies);
  return admiral === null ? null : random.randElement(warshipsOf(admiral));
}

function warshipsOf(player: Player): readonly Unit[] {
  return player.units(UnitType.Warship);
}

function pirate(enemies: readonly Player[]): Player | null {
  return enemies.find((enemy) => warshipsOf(enemy).length > 10) ?? null;
}

/** A whole team's warships count, and its strongest member answers for them. */
function admiralOfLargeFleet(enemies: readonly Player[]): Player | null {
  const fleets = new Map<Team, { warships: number; admiral: Player }>();
  for (const enemy of enemies) {
    const team = enemy.team();
    if (team === null) continue;
    const warships = warshipsOf(enemy).length;
    const fleet = fleets.get(team);
    if (fleet === undefined) {
      fleets.set(team, { warships, admiral: enemy });
      continue;
    }
    fleet.warships += warships;
    if (warships > warshipsOf(fleet.admiral).length) fleet.admiral = enemy;
  }
  for (const { warships, admiral } of fleets.values()) {
    if (warships > 15 && warshipsOf(admiral).length > 3) return admiral;
  }
  return null;
}
