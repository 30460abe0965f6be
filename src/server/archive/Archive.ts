import { Readable } from "node:stream";
import { sql } from "kysely";
import type { Database } from "../data/openDatabase";

const chunkBytes = 64 * 1024;
/** Per account, or for all guests of an IP address. Most records have about 10 kB. */
const maxDailyBytes = 200 * 1024 * 1024;

/** The records of matches that are over. They contain all that a replay needs. */
export class Archive {
  constructor(private readonly database: Database) {}

  /**
   * Call this before `add` for matches that players can start by themselves. Returns false
   * when their owner has no space left today.
   */
  async reserveSpace(owner: string, bytes: number): Promise<boolean> {
    if (bytes > maxDailyBytes) return false;
    const { numInsertedOrUpdatedRows } = await this.database
      .insertInto("archiveShares")
      .values({ day: dayOf(Date.now()), owner, bytes })
      .onConflict((conflict) =>
        conflict
          .columns(["day", "owner"])
          .doUpdateSet(({ eb }) => ({ bytes: eb("archiveShares.bytes", "+", bytes) }))
          .where("archiveShares.bytes", "<=", maxDailyBytes - bytes),
      )
      .executeTakeFirst();
    return Boolean(numInsertedOrUpdatedRows);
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

  /** Streams the packed record in chunks, so that slow readers do not fill the memory. */
  async read(gameId: string): Promise<Readable | undefined> {
    const first = await this.chunk(gameId, 0);
    return first && Readable.from(this.chunksFrom(gameId, first));
  }

  private async *chunksFrom(gameId: string, first: Uint8Array): AsyncGenerator<Uint8Array> {
    let chunk: Uint8Array | undefined = first;
    for (let read = 0; chunk?.length; chunk = await this.chunk(gameId, read)) {
      read += chunk.length;
      yield chunk;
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

/** Days since the epoch, in UTC. */
export function dayOf(time: number): number {
  return Math.floor(time / (24 * 60 * 60_000));
}
