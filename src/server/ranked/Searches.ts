import { randomUUID } from "node:crypto";
import type { Selectable } from "kysely";
import type { CompetitionTables } from "../data/competitionTables";
import type { Database } from "../data/openDatabase";
import { readMatchState } from "../matches/turns/Journal";

export type Search = Selectable<CompetitionTables["searches"]>;
export type SearchStatus = Search["status"];

const offerMs = 10_000;
/** How long players get no offers after they have missed one, since their partner waited in vain. */
const restMs = 60_000;
/** A search gets no offers if its socket was closed longer ago. */
const ignoredAfterMs = 15_000;

const undecided: readonly SearchStatus[] = ["queued", "offered", "accepted"];

/** The searches for ranked matches, in the database. So players can meet across processes. */
export class Searches {
  constructor(private readonly database: Database) {}

  /** Replaces the player's last search, unless its match still waits for the players. */
  async begin(playerId: string, rating: number): Promise<Search> {
    const now = Date.now();
    const found = await this.findWithOpenMatch(playerId);
    if (found) return found;
    const replaced = await this.database
      .deleteFrom("searches")
      .where("playerId", "=", playerId)
      // The match of this search is just being opened, and the player can still join it.
      .where("status", "<>", "creating")
      .returning(["status", "createdAt", "offerExpiresAt"])
      .execute();
    // A search that begins in the future rests until then. Its successor rests as long.
    const restsUntil = replaced.map(({ status, createdAt, offerExpiresAt }) =>
      status === "expired" ? Number(offerExpiresAt) + restMs : createdAt,
    );
    const search: Search = {
      id: randomUUID(),
      playerId,
      rating,
      status: "queued",
      partnerId: null,
      offerExpiresAt: null,
      gameId: null,
      createdAt: Math.max(now, ...restsUntil),
      seenAt: now,
    };
    await this.database.insertInto("searches").values(search).execute();
    return search;
  }

  /** The player's search whose match still waits for its players. */
  private async findWithOpenMatch(playerId: string): Promise<Search | undefined> {
    const search = await this.database
      .selectFrom("searches")
      .selectAll()
      .where("playerId", "=", playerId)
      .where("status", "=", "created")
      .orderBy("seenAt", "desc")
      .executeTakeFirst();
    if (!search?.gameId) return undefined;
    const match = await readMatchState(this.database, search.gameId);
    return match?.state && !match.state.startInfo ? search : undefined;
  }

  find(ids: readonly string[]): Promise<Search[]> {
    return this.database.selectFrom("searches").selectAll().where("id", "in", ids).execute();
  }

  /** For searches whose socket is open. */
  async markSeen(ids: readonly string[]): Promise<void> {
    await this.database
      .updateTable("searches")
      .set({ seenAt: Date.now() })
      .where("id", "in", ids)
      .where("status", "in", undecided)
      .execute();
  }

  waiting(): Promise<Search[]> {
    const now = Date.now();
    return this.database
      .selectFrom("searches")
      .selectAll()
      .where("status", "=", "queued")
      .where("createdAt", "<=", now)
      .where("seenAt", ">", now - ignoredAfterMs)
      .execute();
  }

  async offer([one, other]: readonly [Search, Search]): Promise<void> {
    const offerExpiresAt = Date.now() + offerMs;
    await this.moveBoth(one.id, other.id, "queued", [
      { status: "offered", partnerId: other.id, offerExpiresAt },
      { status: "offered", partnerId: one.id, offerExpiresAt },
    ]);
  }

  /** After both have accepted, one process opens the match. False when the other was faster. */
  claim(one: string, other: string): Promise<boolean> {
    return this.moveBoth(one, other, "accepted", [{ status: "creating" }, { status: "creating" }]);
  }

  async settle(ids: readonly string[], change: Partial<Search>): Promise<void> {
    await this.database
      .updateTable("searches")
      .set({ ...change, seenAt: Date.now() })
      .where("id", "in", ids)
      .where("status", "=", "creating")
      .execute();
  }

  /** False when the search has another status by now. */
  async move(id: string, from: readonly SearchStatus[], change: Partial<Search>): Promise<boolean> {
    const { numUpdatedRows } = await this.database
      .updateTable("searches")
      .set(change)
      .where("id", "=", id)
      .where("status", "in", from)
      .executeTakeFirst();
    return numUpdatedRows > 0n;
  }

  /** False once a match is being opened. */
  async cancel(id: string): Promise<boolean> {
    const hasMissedOffer = await this.move(id, ["offered"], { status: "expired" });
    return hasMissedOffer || this.move(id, undecided, { status: "cancelled" });
  }

  /** Changes both searches or neither. */
  private async moveBoth(
    one: string,
    other: string,
    from: SearchStatus,
    changes: readonly [Partial<Search>, Partial<Search>],
  ): Promise<boolean> {
    const both = [one, other].map((id, place) => ({ id, change: changes[place] }));
    // All transactions lock rows in the same order, to avoid deadlocks.
    both.sort((a, b) => (a.id < b.id ? -1 : 1));
    try {
      await this.database.transaction().execute(async (transaction) => {
        for (const { id, change } of both) {
          const { numUpdatedRows } = await transaction
            .updateTable("searches")
            .set(change)
            .where("id", "=", id)
            .where("status", "=", from)
            .executeTakeFirst();
          if (numUpdatedRows === 0n) throw new SearchHasChanged();
        }
      });
      return true;
    } catch (error) {
      if (error instanceof SearchHasChanged) return false;
      throw error;
    }
  }
}

/** Thrown to undo the transaction. */
class SearchHasChanged extends Error {}
