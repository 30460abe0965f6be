/*
 * Opens the SQLite file in a folder and brings its tables up to date. The file's `user_version`
 * counts the steps that have run: a new file is at 0 and runs both, one at 1 runs only the second.
 */
import { join } from "node:path";
import Database from "better-sqlite3";

/** What each version of the server has added. A line that has been released never changes. */
const steps = [
  `CREATE TABLE accounts (
    id TEXT PRIMARY KEY,
    public_id TEXT NOT NULL UNIQUE,
    phone TEXT UNIQUE,
    display_name TEXT,
    is_disabled INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE sessions (
    id TEXT PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
    expires_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX sessions_of_account ON sessions (account_id);
  CREATE TABLE refresh_tokens (
    hash BLOB PRIMARY KEY,
    session_id TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
    generation INTEGER NOT NULL,
    expires_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX tokens_of_session ON refresh_tokens (session_id);`,
  `ALTER TABLE accounts ADD COLUMN name_key TEXT;
  CREATE UNIQUE INDEX account_names ON accounts (name_key);`,
];

export function openDatabase(folder: string): Database.Database {
  const database = new Database(join(folder, "quellmark.db"));
  database.pragma("journal_mode = WAL");
  database.pragma("foreign_keys = ON");
  const upgrade = database.transaction(() => {
    const done = Number(database.pragma("user_version", { simple: true }));
    for (const step of steps.slice(done)) database.exec(step);
    // `Math.max` keeps the higher number of a file that a newer server has upgraded.
    database.pragma(`user_version = ${Math.max(done, steps.length)}`);
  });
  // Takes the write lock before the version is read, so two processes cannot run the same step.
  upgrade.immediate();
  return database;
}
