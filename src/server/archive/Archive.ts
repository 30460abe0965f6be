import { Readable } from "node:stream";
import { sql, type Transaction } from "kysely";
import { UuidSchema } from "../../protocol/fieldSchemas";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { limitsOf } from "../sharing/limitsOf";

const chunkBytes = 64 * 1024;
/** Per account, or for all guests of an IP address. Most records have about 10 kB. */
const maxDailyBytes = 200 * 1024 * 1024;
/** For all guests together, since a full disk would stop all matches. */
const maxDailyGuestBytes = 25 * maxDailyBytes;

class NoSpace extends Error {}

/** The records of matches that are over. They contain all that a replay needs. */
export class Archive {
  constructor(private readonly database: Database) {}

  /**
   * Call this before `add` for matches that players can start by themselves. Returns false
   * when their owner has no space left today. Then nothing is reserved.
   */
  async reserveSpace(owner: string, bytes: number): Promise<boolean> {
    try {
      await this.database.transaction().execute(async (transaction) => {
        for (const limit of dailyLimitsOf(owner)) await reserve(transaction, limit, bytes);
      });
      return true;
    } catch (error) {
      if (error instanceof NoSpace) return false;
      throw error;
    }
  }

  /**
   * Returns false when the game already has a record. It stays, so that players cannot replace
   * the record of another match.
   */
  async add(gameId: string, record: Uint8Array, gitCommit: string): Promise<boolean> {
    const { numInsertedOrUpdatedRows } = await this.database
      .insertInto("gameRecords")
      .values({ gameId, gitCommit, record: Buffer.from(record), createdAt: Date.now() })
      .onConflict((conflict) => conflict.column("gameId").doNothing())
      .executeTakeFirst();
    return Boolean(numInsertedOrUpdatedRows);
  }

  /** The packed record, as it was added. */
  async find(gameID: string): Promise<Uint8Array | undefined> {
    const found = await this.database
      .selectFrom("gameRecords")
      .select("record")
      .where("gameId", "=", gameID)
      .executeTakeFirst();
    return found?.record;
  }

  /**
   * Streams the packed record in chunks, so that slow readers do not fill the memory. Waits for
   * `beforeNext` before each further chunk.
   */
  async read(gameId: string, beforeNext = async () => {}): Promise<Readable | undefined> {
    const first = await this.chunk(gameId, 0);
    return first && Readable.from(this.chunksFrom(gameId, first, beforeNext), { highWaterMark: 1 });
  }

  private async *chunksFrom(
    gameId: string,
    first: Uint8Array,
    beforeNext: () => Promise<void>,
  ): AsyncGenerator<Uint8Array> {
    let chunk: Uint8Array | undefined = first;
    for (let read = 0; chunk?.length; chunk = await this.chunk(gameId, read)) {
      read += chunk.length;
      yield chunk;
      await beforeNext();
    }
  }

  private async chunk(gameId: string, start: number): Promise<Uint8Array | undefined> {
    const found = await this.database
      .selectFrom("gameRecords")
      .select(sql<Uint8Array>`substr(record, ${start + 1}, ${chunkBytes})`.as("chunk"))
      .where("gameId", "=", gameId)
      .executeTakeFirst();
    return found?.chunk;
  }
}

function dailyLimitsOf(owner: string) {
  const limits = limitsOf(owner, maxDailyBytes);
  const isGuest = !UuidSchema.safeParse(owner).success;
  return isGuest ? [...limits, { owner: "all guests", max: maxDailyGuestBytes }] : limits;
}

/** Throws `NoSpace`, which must undo the whole transaction. */
async function reserve(
  transaction: Transaction<Tables>,
  { owner, max }: { owner: string; max: number },
  bytes: number,
): Promise<void> {
  if (bytes > max) throw new NoSpace();
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("archiveShares")
    .values({ day: dayOf(Date.now()), owner, bytes })
    .onConflict((conflict) =>
      conflict
        .columns(["day", "owner"])
        .doUpdateSet(({ eb }) => ({ bytes: eb("archiveShares.bytes", "+", bytes) }))
        .where("archiveShares.bytes", "<=", max - bytes),
    )
    .executeTakeFirst();
  if (!numInsertedOrUpdatedRows) throw new NoSpace();
}

/** Days since the epoch, in UTC. */
export function dayOf(time: number): number {
  return Math.floor(time / (24 * 60 * 60_000));
}
