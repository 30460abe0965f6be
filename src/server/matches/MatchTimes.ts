/** All times are in milliseconds. */
export interface MatchTimes {
  /** The time between two turns. */
  turn: number;
  /** How long a public lobby is open: `ServerConfig.gameCreationRate` by default. */
  lobby?: number;
  /**
   * How long a match for invited players waits for them, and how long a match goes on without
   * players once it has a winner.
   */
  patience: number;
  /**
   * How long the creator of a lobby can be away before another player becomes the host, and a lone player
   * before the countdown begins again.
   */
  hostReturn: number;
  /** How long the players have to load the map before the match starts. */
  prestart: number;
  /** How long a player can be disconnected before counting as absent. */
  absence: number;
  /**
   * How long turns wait for players after an interruption, such as a restart. When the server could send
   * no turn for longer than this, that was an interruption, too.
   */
  gathering: number;
  /** How long any other match goes on without players. */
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
