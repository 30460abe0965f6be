import { Readable } from "node:stream";
import { sql } from "kysely";
import type { Database } from "../data/openDatabase";

const pieceBytes = 64 * 1024;
/** For an account, or all guests of an IP address. Most records have about 10 kB. */
const maxDailyBytes = 200 * 1024 * 1024;

/** The matches that are over, complete enough to be played again. */
export class Archive {
  constructor(private readonly database: Database) {}

  /**
   * To be called before the record of a match is added that players can begin by themselves.
   * False when its owner has no room left today.
   */
  async takeRoom(owner: string, bytes: number): Promise<boolean> {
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
   * The first record of a game stays: nobody can put another in its place. False for a later
   * one.
   */
  async add(gameId: string, record: Uint8Array, gitCommit: string): Promise<boolean> {
    const { numInsertedOrUpdatedRows } = await this.database
      .insertInto("gameRecords")
      .values({ gameId, gitCommit, record: Buffer.from(record), createdAt: Date.now() })
      .onConflict((conflict) => conflict.column("gameId").doNothing())
      .executeTakeFirst();
    return Boolean(numInsertedOrUpdatedRows);
  }

  /** Packed as it came. */
  async find(gameID: string): Promise<Uint8Array | undefined> {
    const found = await this.database
      .selectFrom("gameRecords")
      .select("record")
      .where("gameId", "=", gameID)
      .executeTakeFirst();
    return found?.record;
  }

  /** The same, of which only a piece lies in the memory, however slowly somebody reads. */
  async read(gameId: string): Promise<Readable | undefined> {
    const first = await this.piece(gameId, 0);
    return first && Readable.from(this.piecesFrom(gameId, first));
  }

  private async *piecesFrom(gameId: string, first: Uint8Array): AsyncGenerator<Uint8Array> {
    let piece: Uint8Array | undefined = first;
    for (let read = 0; piece?.length; piece = await this.piece(gameId, read)) {
      read += piece.length;
      yield piece;
    }
  }

  private async piece(gameId: string, start: number): Promise<Uint8Array | undefined> {
    const found = await this.database
      .selectFrom("gameRecords")
      .select(sql<Uint8Array>`substr(record, ${start + 1}, ${pieceBytes})`.as("piece"))
      .where("gameId", "=", gameId)
      .executeTakeFirst();
    return found?.piece;
  }
}

export function dayOf(time: number): number {
  return Math.floor(time / (24 * 60 * 60_000));
}
