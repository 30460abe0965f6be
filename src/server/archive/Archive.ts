import type { Database } from "../data/openDatabase";

/** The matches that are over, complete enough to be played again. */
export class Archive {
  constructor(private readonly database: Database) {}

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
}
