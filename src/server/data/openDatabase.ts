import { chmodSync, closeSync, mkdirSync, openSync } from "node:fs";
import { join } from "node:path";
import SqliteDatabase from "better-sqlite3";
import {
  CamelCasePlugin,
  type Dialect,
  Kysely,
  Migrator,
  PostgresDialect,
  SqliteDialect,
} from "kysely";
import pg from "pg";
import { migrations } from "./migrations";
import { Occupied } from "./Occupied";
import type { Tables } from "./Tables";
import type { WorkerLock } from "./WorkerLock";

export type Database = Kysely<Tables>;

const maxConnections = 5;

/** Everything that outlives the process, brought up to this version. */
export async function openDatabase(dialect: Dialect): Promise<Database> {
  const database = connect(dialect);
  const provider = { getMigrations: async () => migrations };
  const { error } = await new Migrator({ db: database, provider }).migrateToLatest();
  if (!error) return database;
  await database.destroy();
  throw error;
}

/** The same for the matches. Where there are several lines to it, nobody else's questions take theirs. */
export function reserveConnections(database: Database, dialect: Dialect): Database {
  return dialect instanceof PostgresDialect ? connect(dialect) : database;
}

function connect(dialect: Dialect): Database {
  return new Kysely<Tables>({ dialect, plugins: [new CamelCasePlugin()] });
}

/** One file, for one process. */
export function sqliteIn(folder: string): Dialect {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = join(folder, "quellmark.db");
  // The folder may be older than the server, and open to others.
  closeSync(openSync(file, "a", 0o600));
  chmodSync(file, 0o600);
  const database = new SqliteDatabase(file);
  // What is written outlives the process, without waiting for the disk at every turn.
  database.pragma("journal_mode = WAL");
  database.pragma("synchronous = NORMAL");
  database.pragma("foreign_keys = ON");
  keepToOneServer(database, folder);
  return new SqliteDialect({ database });
}

/** Two servers would both play the matches of one file. Others may still look into it. */
function keepToOneServer(database: SqliteDatabase.Database, folder: string): void {
  try {
    database.prepare("ATTACH ? AS server").run(join(folder, "server.lock"));
    database.pragma("server.locking_mode = EXCLUSIVE");
    // The first write takes the lock, which goes with the process.
    database.pragma("server.user_version = 1");
  } catch (error) {
    database.close();
    const isLocked = error instanceof Error && "code" in error && error.code === "SQLITE_BUSY";
    throw isLocked ? new Occupied(`Another server runs on the data in "${folder}".`) : error;
  }
}

/** For any number of processes. Nothing is asked of it without the lock, which goes with the last pool. */
export async function postgresAt(
  connectionString: string,
  lock: Pick<WorkerLock, "take" | "hold" | "release">,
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
    // A line that breaks must not end the process: whoever uses it hears of that by the next query.
    pool.on("error", () => {});
    pool.on("connect", (line) => line.on("error", () => {}));
    return {
      connect: async () => {
        await lock.hold();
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

/** Whether a row was refused because another one has what must be unique. */
export function isTaken(error: unknown): boolean {
  const code = error instanceof Error && "code" in error ? error.code : undefined;
  return (
    code === "23505" ||
    code === "SQLITE_CONSTRAINT_UNIQUE" ||
    code === "SQLITE_CONSTRAINT_PRIMARYKEY"
  );
}
