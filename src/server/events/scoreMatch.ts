/*
 * Turns a player's place, eliminations and last tick in a decided match into separate counts, then
 * weighs and sums these into points.
 */
import type { DecidedMatch } from "../matches/DecidedMatch";

/** The events page shows the same values. */
const pointsFor = { place: [100, 50, 25], elimination: 10, survivalMinute: 1 } as const;

export interface Score {
  points: number;
  wins: number;
  secondPlaces: number;
  thirdPlaces: number;
  eliminations: number;
  survivalMinutes: number;
}

const ticksInMinute = 600;

/** What a player gets for one match of an event. */
export function scoreMatch({
  hasWon,
  place,
  stats,
  lastTick,
}: DecidedMatch["players"][number]): Score {
  // A win goes before the place, so at most one of these three counts is 1.
  const wins = hasWon ? 1 : 0;
  const secondPlaces = !hasWon && place === 2 ? 1 : 0;
  const thirdPlaces = !hasWon && place === 3 ? 1 : 0;
  // Eliminated bots do not count.
  const [humans = 0n, nations = 0n] = stats?.conquests ?? [];
  const eliminations = Number(humans) + Number(nations);
  // Only full minutes count: 1799 ticks give 2, and no last tick gives 0.
  const survivalMinutes = Math.floor((lastTick ?? 0) / ticksInMinute);
  const [first, second, third] = pointsFor.place;
  // A second place with 3 eliminations and 2 minutes gives 50 + 30 + 2 = 82 points.
  return {
    points:
      wins * first +
      secondPlaces * second +
      thirdPlaces * third +
      eliminations * pointsFor.elimination +
      survivalMinutes * pointsFor.survivalMinute,
    wins,
    secondPlaces,
    thirdPlaces,
    eliminations,
    survivalMinutes,
  };
}
