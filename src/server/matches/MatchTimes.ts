/** In milliseconds. Tests take shorter ones. */
export interface MatchTimes {
  /** From turn to turn. */
  turn: number;
  /** How long a public lobby is open. None is as long as the pages say. */
  lobby?: number;
  /**
   * How long a match that was made for certain players waits for them, and how long one with a
   * winner outlives its last player.
   */
  patience: number;
  /** How long the creator of a lobby may be away before somebody else can begin the match. */
  hostReturn: number;
  /** From the naming of the map to the start; the players load it meanwhile. */
  prestart: number;
  /** How long a player may be without connection before the others' game knows of it. */
  absence: number;
  /** How long a match that comes back after a restart waits for its players. */
  gathering: number;
  /** How long any other match outlives its last player. */
  emptiness: number;
}

export const defaultMatchTimes: MatchTimes = {
  turn: 100,
  patience: 60_000,
  hostReturn: 5000,
  prestart: 2000,
  absence: 30_000,
  gathering: 15_000,
  emptiness: 5 * 60_000,
};
