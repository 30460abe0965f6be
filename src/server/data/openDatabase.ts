import { chmodSync, closeSync, mkdirSync, openSync } from "node:fs";
import { join } from "node:path";
import SqliteDatabase from "better-sqlite3";
import {
  CamelCasePlugin,
  type Dialect,
  Kysely,
  Migrator,
  PostgresDialect,
  SqliteAdapter,
  SqliteDialect,
} from "kysely";
import pg from "pg";
import { migrations } from "./migrations";
import type { Tables } from "./Tables";
import { UnusableData } from "./UnusableData";
import type { WorkerLock } from "./WorkerLock";

export type Database = Kysely<Tables>;

const maxConnections = 5;

/** Migrates in a transaction, so that the next start can repeat a migration that was cut off. */
class TransactionalSqliteDialect extends SqliteDialect {
  override createAdapter(): SqliteAdapter {
    return new TransactionalAdapter();
  }
}

class TransactionalAdapter extends SqliteAdapter {
  override get supportsTransactionalDdl(): boolean {
    return true;
  }
}

/** Opens the database, and migrates its tables to this version. */
export async function openDatabase(dialect: Dialect): Promise<Database> {
  const database = connect(dialect);
  const provider = { getMigrations: async () => migrations };
  const { error } = await new Migrator({ db: database, provider }).migrateToLatest();
  if (!error) return database;
  await database.destroy();
  if (/executed migration .* is missing/.test(String(error))) {
    throw new UnusableData("The data is from a newer build. Use that build, or restore a backup.");
  }
  throw error;
}

/** On PostgreSQL, opens separate connections for the matches, which no other queries can occupy. */
export function reserveConnections(database: Database, dialect: Dialect): Database {
  return dialect instanceof PostgresDialect ? connect(dialect) : database;
}

function connect(dialect: Dialect): Database {
  return new Kysely<Tables>({ dialect, plugins: [new CamelCasePlugin()] });
}

/** Only one server can use the file at a time. */
export function sqliteIn(folder: string): Dialect {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = join(folder, "quellmark.db");
  // The folder may have existed before, and be open to other users.
  closeSync(openSync(file, "a", 0o600));
  chmodSync(file, 0o600);
  const database = new SqliteDatabase(file);
  // A crash of the process loses no data, and yet not every write has to wait for the disk.
  database.pragma("journal_mode = WAL");
  database.pragma("synchronous = NORMAL");
  database.pragma("foreign_keys = ON");
  keepToOneServer(database, folder);
  return new TransactionalSqliteDialect({ database });
}

/** A second server would run the same matches. Other programs can still read the database. */
function keepToOneServer(database: SqliteDatabase.Database, folder: string): void {
  try {
    database.prepare("ATTACH ? AS server").run(join(folder, "server.lock"));
    database.pragma("server.locking_mode = EXCLUSIVE");
    // The first write takes the lock, until the process ends.
    database.pragma("server.user_version = 1");
  } catch (error) {
    database.close();
    const isLocked = error instanceof Error && "code" in error && error.code === "SQLITE_BUSY";
    throw isLocked ? new UnusableData(`Another server runs on the data in "${folder}".`) : error;
  }
}

/** No connection is given out without the lock. It is released when the last pool closes. */
export async function postgresAt(
  connectionString: string,
  lock: Pick<WorkerLock, "take" | "waitUntilHeld" | "release">,
): Promise<Dialect> {
  await lock.take();
  const types = {
    getTypeParser: (type: number, format?: "text" | "binary") =>
      type === pg.types.builtins.INT8 ? Number : pg.types.getTypeParser(type, format),
  };
  let pools = 0;
  const openPool = async () => {
    pools++;
    const pool = new pg.Pool({ connectionString, types, max: maxConnections });
    // A lost connection must not end the process. The next query over it fails with an error.
    pool.on("error", () => {});
    pool.on("connect", (connection) => connection.on("error", () => {}));
    return {
      connect: async () => {
        await lock.waitUntilHeld();
        return pool.connect();
      },
      end: async () => {
        await pool.end();
        if (--pools === 0) await lock.release();
      },
    };
  };
  return new PostgresDialect({ pool: openPool });
}

/** Whether another row already has a value that must be unique. */
export function isDuplicateError(error: unknown): boolean {
  const code = error instanceof Error && "code" in error ? error.code : undefined;
  return (
    code === "23505" ||
    code === "SQLITE_CONSTRAINT_UNIQUE" ||
    code === "SQLITE_CONSTRAINT_PRIMARYKEY"
  );
}
