import type { MatchTimes } from "../matches/MatchTimes";

/** Short times for tests. Only the time between two turns is real. */
export const quickTimes: MatchTimes = {
  turn: 100,
  patience: 30_000,
  hostReturn: 300,
  prestart: 50,
  absence: 30_000,
  gathering: 2000,
  emptiness: 60_000,
};
