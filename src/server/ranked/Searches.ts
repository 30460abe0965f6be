import { randomUUID } from "node:crypto";
import type { Selectable } from "kysely";
import type { CompetitionTables } from "../data/competitionTables";
import type { Database } from "../data/openDatabase";
import { readMatchState } from "../matches/turns/Journal";

export type Search = Selectable<CompetitionTables["searches"]>;
export type SearchStatus = Search["status"];

const offerMs = 10_000;
/** A line that nobody holds any more is forgotten after this. */
const forgottenMs = 15_000;

const undecided: readonly SearchStatus[] = ["queued", "offered", "accepted"];

/** Who looks for a ranked match. Players meet here whichever process has their lines. */
export class Searches {
  constructor(private readonly database: Database) {}

  /** A player has one at a time: the last one, unless it has just led to a match. */
  async begin(playerId: string, rating: number): Promise<Search> {
    const now = Date.now();
    const found = await this.withMatchOf(playerId);
    if (found) return found;
    await this.database
      .deleteFrom("searches")
      .where("playerId", "=", playerId)
      // The player can still be led to a match that is just being opened.
      .where("status", "<>", "creating")
      .execute();
    const search: Search = {
      id: randomUUID(),
      playerId,
      rating,
      status: "queued",
      partnerId: null,
      offerExpiresAt: null,
      gameId: null,
      createdAt: now,
      seenAt: now,
    };
    await this.database.insertInto("searches").values(search).execute();
    return search;
  }

  /** The one whose match still waits for its players. */
  private async withMatchOf(playerId: string): Promise<Search | undefined> {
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

  /** Of lines that are open. */
  async noteSeen(ids: readonly string[]): Promise<void> {
    await this.database
      .updateTable("searches")
      .set({ seenAt: Date.now() })
      .where("id", "in", ids)
      .where("status", "in", undecided)
      .execute();
  }

  waiting(): Promise<Search[]> {
    return this.database
      .selectFrom("searches")
      .selectAll()
      .where("status", "=", "queued")
      .where("seenAt", ">", Date.now() - forgottenMs)
      .execute();
  }

  async offer([one, other]: readonly [Search, Search]): Promise<void> {
    const offerExpiresAt = Date.now() + offerMs;
    await this.moveBoth(one.id, other.id, "queued", [
      { status: "offered", partnerId: other.id, offerExpiresAt },
      { status: "offered", partnerId: one.id, offerExpiresAt },
    ]);
  }

  /** For one of two who have both accepted. False when the other one's process was faster. */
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

  /** False when the search has gone on meanwhile. */
  async move(id: string, from: readonly SearchStatus[], change: Partial<Search>): Promise<boolean> {
    const { numUpdatedRows } = await this.database
      .updateTable("searches")
      .set(change)
      .where("id", "=", id)
      .where("status", "in", from)
      .executeTakeFirst();
    return numUpdatedRows > 0n;
  }

  /** Before there is a match. */
  cancel(id: string): Promise<boolean> {
    return this.move(id, undecided, { status: "cancelled" });
  }

  /** Both or none. */
  private async moveBoth(
    one: string,
    other: string,
    from: SearchStatus,
    changes: readonly [Partial<Search>, Partial<Search>],
  ): Promise<boolean> {
    const both = [one, other].map((id, place) => ({ id, change: changes[place] }));
    // All take the rows in the same order, or two processes could wait for each other.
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
          if (numUpdatedRows === 0n) throw new GoneOn();
        }
      });
      return true;
    } catch (error) {
      if (error instanceof GoneOn) return false;
      throw error;
    }
  }
}

/** Undoes the transaction. */
class GoneOn extends Error {}
