import { promisify } from "node:util";
import { gunzip, gzip } from "node:zlib";
import { bigintReplacer } from "../../protocol/match/gameRecord";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { Database } from "../data/openDatabase";

const pack = promisify(gzip);
const unpack = promisify(gunzip);

export type ArchivedMatch = Omit<GameRecord, "turns">;

/** The matches that are over, complete enough to be played again. */
export class Archive {
  constructor(private readonly database: Database) {}

  /**
   * Takes the turns as JSON. The first record of a game stays: nobody can put another in its
   * place. False for a later one.
   */
  async add(record: ArchivedMatch, turns: string, gitCommit: string): Promise<boolean> {
    const rest = { ...withoutSecrets(record), turns: undefined, gitCommit };
    const text = `{"turns":${turns},${JSON.stringify(rest, bigintReplacer).slice(1)}`;
    const { numInsertedOrUpdatedRows } = await this.database
      .insertInto("gameRecords")
      .values({
        gameId: record.info.gameID,
        gitCommit,
        record: await pack(text),
        createdAt: Date.now(),
      })
      .onConflict((conflict) => conflict.column("gameId").doNothing())
      .executeTakeFirst();
    return Boolean(numInsertedOrUpdatedRows);
  }

  /** As JSON. */
  async find(gameID: string): Promise<string | undefined> {
    const found = await this.database
      .selectFrom("gameRecords")
      .select("record")
      .where("gameId", "=", gameID)
      .executeTakeFirst();
    return found && String(await unpack(found.record));
  }
}

/** Whoever knows a player's persistent id can play under it. */
function withoutSecrets(record: ArchivedMatch): ArchivedMatch {
  const { allowedPersistentIds: _, ...config } = record.info.config;
  const players = record.info.players.map(({ persistentID: _, ...player }) => player);
  return { ...record, info: { ...record.info, config, players } };
}
