/*
 * Keeps a rating, wins and losses for each board and account, and reads them back for one player
 * or a page. A decided match first gets a board and a list of players. Then one transaction marks
 * it as counted, looks up accounts and ratings, computes all changes and writes them row by row.
 * Changes are added unrounded, and rounding happens only on reading, so that small shares of
 * points add up.
 */
import { clanTagOf } from "../../protocol/names/clanTag";
import type { RankedLeaderboardRow } from "../../protocol/services/leaderboards";
import type { Database } from "../data/openDatabase";
import type { DecidedMatch } from "../matches/DecidedMatch";
import { accountsOf } from "./accountsOf";
import { closedAccounts } from "./closedAccounts";
import { countOnce } from "./countOnce";
import { exchangePoints, firstRating } from "./exchangePoints";
import { participants } from "./participants";

/** 1v1 matches, and matches of public lobbies. */
export type Board = "1v1" | "public";

export interface Standing {
  rating: number;
  wins: number;
  losses: number;
}

const rowsOnPage = 50;

/** The accounts' ratings, from the results of their matches. */
export class Ratings {
  constructor(private readonly database: Database) {}

  async record(match: DecidedMatch): Promise<void> {
    const board = boardOf(match);
    const players = playersOf(match);
    // Without a winner no points would change hands, yet everyone would get a loss. Such a match
    // is not even marked as counted.
    if (!board || !players.some(({ hasWon }) => hasWon)) return;
    await this.database.transaction().execute(async (transaction) => {
      // The mark belongs to this transaction. If a later step fails, it is rolled back too, and
      // the match can still be counted when its result arrives again.
      if (!(await countOnce(transaction, match.gameID, board))) return;
      const accounts = await accountsOf(
        transaction,
        players.map(({ playerId }) => playerId),
      );
      const known = await transaction
        .selectFrom("standings")
        .select(["playerId", "rating"])
        .where("board", "=", board)
        .where("playerId", "in", ["", ...accounts.values()])
        .execute();
      const ratings = new Map(known.map(({ playerId, rating }) => [playerId, rating]));
      // Someone without an account keeps the id from the match and enters with 1000 points, so
      // their opponents still win or lose points.
      const rated = players.map(({ playerId, hasWon }) => {
        const id = accounts.get(playerId) ?? playerId;
        return { playerId: id, hasWon, rating: ratings.get(id) ?? firstRating };
      });
      const changes = exchangePoints(rated);
      // All transactions lock rows in the same order, to avoid deadlocks.
      rated.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
      for (const { playerId, hasWon } of rated) {
        // Guests count as opponents, but have no place on a board.
        if (![...accounts.values()].includes(playerId)) continue;
        const change = changes.get(playerId) ?? 0;
        const [wins, losses] = hasWon ? [1, 0] : [0, 1];
        // Adds to the stored rating instead of writing the one read above, so that the change of
        // another match in between is not lost. After a first 1v1 win over an equal opponent, the
        // row starts at 1000 + 32 * 0.5 = 1016.
        await transaction
          .insertInto("standings")
          .values({ board, playerId, rating: firstRating + change, wins, losses })
          .onConflict((conflict) =>
            conflict.columns(["board", "playerId"]).doUpdateSet(({ eb, ref }) => ({
              rating: eb(ref("standings.rating"), "+", change),
              wins: eb(ref("standings.wins"), "+", wins),
              losses: eb(ref("standings.losses"), "+", losses),
            })),
          )
          .execute();
      }
    });
  }

  /** Undefined before the first match. */
  async of(board: Board, playerId: string): Promise<Standing | undefined> {
    const standing = await this.database
      .selectFrom("standings")
      .select(["rating", "wins", "losses"])
      .where("board", "=", board)
      .where("playerId", "=", playerId)
      .executeTakeFirst();
    return standing && { ...standing, rating: Math.round(standing.rating) };
  }

  /** Pages count from 1. */
  async page(board: Board, page: number): Promise<RankedLeaderboardRow[]> {
    const first = (page - 1) * rowsOnPage;
    const rows = await this.database
      .selectFrom("standings")
      .select(["playerId", "rating", "wins", "losses"])
      .where("board", "=", board)
      .where("playerId", "not in", closedAccounts(this.database))
      .orderBy("rating", "desc")
      .orderBy("playerId")
      .limit(rowsOnPage)
      .offset(first)
      .execute();
    const players = await participants(
      this.database,
      rows.map(({ playerId }) => playerId),
    );
    // A row without a participant is left out but still uses up its rank. Page 2 starts at 50 + 0
    // + 1 = 51.
    return rows.flatMap(({ playerId, rating, wins, losses }, place) => {
      const player = players.get(playerId);
      if (!player) return [];
      const { publicId, displayName } = player;
      return {
        rank: first + place + 1,
        elo: Math.round(rating),
        peakElo: null,
        wins,
        losses,
        total: wins + losses,
        public_id: publicId,
        username: displayName,
        clanTag: clanTagOf(displayName),
      };
    });
  }
}

/** Undefined for private matches, which don't change ratings. */
function boardOf({ config, publicGameType }: DecidedMatch): Board | undefined {
  if (config.rankedType) return "1v1";
  return publicGameType && "public";
}

/** Players who were expected but have not joined have lost. */
function playersOf({ config, players }: DecidedMatch): DecidedMatch["players"] {
  const hasWon = (id: string) => players.some((one) => one.playerId === id && one.hasWon);
  const { allowedPersistentIds } = config;
  // If two players are expected and only the second joins and wins, this gives a loss to the first
  // and a win to the second.
  return (
    allowedPersistentIds?.map((playerId) => ({ playerId, hasWon: hasWon(playerId) })) ?? players
  );
}
