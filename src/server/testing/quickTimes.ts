import type { MatchTimes } from "../matches/MatchTimes";

/** So that a test need not wait. A turn has its real length. */
export const quickTimes: MatchTimes = {
  turn: 100,
  patience: 30_000,
  hostReturn: 300,
  prestart: 50,
  absence: 1000,
  gathering: 2000,
  emptiness: 60_000,
};
