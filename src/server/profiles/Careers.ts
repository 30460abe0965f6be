/*
 * Records who played and who won when a public match is decided, and adds these rows up into the
 * career of an account. `record` writes one row per player and match. `of` gathers the ids under
 * which an account has played, counts their rows by tier, adds the confirmed single-player
 * victories and turns the sum into experience. Nothing is cached here, so a career reflects the
 * rows at the time of the call.
 */
import { gameMaps } from "../../protocol/maps";
import { Difficulty } from "../../protocol/vocabulary";
import type { FormerGuests } from "../accounts/FormerGuests";
import type { Database } from "../data/openDatabase";
import type { DecidedMatch } from "../matches/DecidedMatch";
import { experience, type Progress, progressOf } from "./levels";

export interface SoloMedal {
  map: string;
  difficulty: Difficulty;
  winCount: number;
  firstWonAt: number;
}

/** A player's results and experience, including those as a guest. */
export interface Career {
  progress: Progress;
  games: number;
  wins: number;
  winsByTier: ReadonlyMap<string, number>;
  soloMedals: readonly SoloMedal[];
}

/** Computes careers from the results of matches. */
export class Careers {
  constructor(
    private readonly database: Database,
    private readonly formerGuests: FormerGuests,
  ) {}

  /** Leaves out private matches, which friends could win in turn. */
  async record({ gameID: gameId, publicGameType, players }: DecidedMatch): Promise<void> {
    // An empty list has to stop here too, since an insert without rows is not valid SQL.
    if (!publicGameType || players.length === 0) return;
    const decidedAt = Date.now();
    // If the same match is reported again, the conflict on match and player keeps the first row,
    // with its result and time, so a match counts once.
    await this.database
      .insertInto("matchResults")
      .values(
        players.map(({ playerId, hasWon }) => ({
          gameId,
          playerId,
          tier: publicGameType,
          hasWon: hasWon ? 1 : 0,
          decidedAt,
        })),
      )
      .onConflict((conflict) => conflict.columns(["gameId", "playerId"]).doNothing())
      .execute();
  }

  async of(accountId: string): Promise<Career> {
    const { formerGuests } = this;
    // Includes the matches that the owner has played while signed out.
    const standIn = await formerGuests.standInOf(accountId);
    const playerIds = [...(await formerGuests.idsOf(accountId)), standIn];
    const tiers = await this.database
      .selectFrom("matchResults")
      .select(({ fn }) => ["tier", fn.countAll().as("games"), fn.sum("hasWon").as("wins")])
      .where("playerId", "in", playerIds)
      .groupBy("tier")
      .execute();
    const soloMedals = await this.soloMedalsOf(playerIds);

    // Depending on the database driver, counts and sums can arrive as strings, which `+` would
    // join instead of adding.
    const winsByTier = new Map(tiers.map(({ tier, wins }) => [tier, Number(wins)]));
    const games = tiers.reduce((sum, tier) => sum + Number(tier.games), 0);
    const wins = tiers.reduce((sum, tier) => sum + Number(tier.wins), 0);
    const soloXp = soloMedals.reduce(
      (sum, { difficulty, winCount }) => sum + experience.soloVictory[difficulty] * winCount,
      0,
    );
    // A victory also earns the points of a match: 11 games with 10 wins give 11 × 20 + 10 × 100 =
    // 1220, before solo victories.
    const xp = games * experience.match + wins * experience.victory + soloXp;
    return { progress: progressOf(xp), games, wins, winsByTier, soloMedals };
  }

  /** The latest medal first. */
  private async soloMedalsOf(playerIds: readonly string[]): Promise<SoloMedal[]> {
    // Claims that still wait for their replay have no `provenAt` and are left out.
    const rows = await this.database
      .selectFrom("soloWins")
      .select(({ fn }) => [
        "gameMap",
        "difficulty",
        fn.countAll().as("wins"),
        fn.min("provenAt").as("firstWonAt"),
      ])
      .where("playerId", "in", playerIds)
      .where("provenAt", "is not", null)
      .groupBy(["gameMap", "difficulty"])
      .execute();
    // Rows with a map or difficulty that the protocol does not know are dropped, and their
    // experience with them.
    return rows
      .flatMap(({ gameMap, difficulty: name, wins, firstWonAt }) => {
        const map = gameMaps.find((known) => known === gameMap);
        const difficulty = Object.values(Difficulty).find((known) => known === name);
        return map && difficulty
          ? [{ map, difficulty, winCount: Number(wins), firstWonAt: Number(firstWonAt) }]
          : [];
      })
      .sort((a, b) => b.firstWonAt - a.firstWonAt);
  }
}
