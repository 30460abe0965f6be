/*
 * Checks how databases are opened, locked and migrated, with real SQLite files, the servers listed
 * in `databases`, and a socket that poses as PostgreSQL. Tests with files work in their own
 * temporary folder, which is removed at the end. A test that opens the same folder again must
 * first destroy the earlier database, because `sqliteIn` holds a lock on the folder until then.
 */
import { once } from "node:events";
import { mkdtempSync, rmSync, statSync } from "node:fs";
import { type AddressInfo, createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import SqliteDatabase from "better-sqlite3";
import { CamelCasePlugin, Kysely, Migrator, SqliteDialect, sql } from "kysely";
import { expect, onTestFinished, test, vi } from "vitest";
import { GameMapType } from "../../protocol/maps";
import { stringHash } from "../../protocol/textHash";
import { Accounts, nameKey } from "../accounts/Accounts";
import { databases } from "../testing/databases";
import { migrations } from "./migrations";
import { openDatabase, postgresAt, sqliteIn } from "./openDatabase";
import type { Tables } from "./Tables";
import { UnusableData } from "./UnusableData";

/** The tables of the first version, which did not store matches. */
const firstSchema = `
  CREATE TABLE accounts (
    id TEXT PRIMARY KEY,
    public_id TEXT NOT NULL UNIQUE,
    phone TEXT UNIQUE,
    display_name TEXT,
    is_disabled INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL,
    name_key TEXT
  ) STRICT;
  CREATE UNIQUE INDEX account_names ON accounts (name_key);
  INSERT INTO accounts (id, public_id, phone, created_at) VALUES ('a', 'b', '+98', 1);`;

test("a database file of the first version can be opened, and is private to its user", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "quellmark.db");
  new SqliteDatabase(file).exec(firstSchema).close();

  // The first round migrates the old file, the second opens it when nothing is left to migrate.
  // The counter keeps phones and names apart, as both must be unique: "+980" and "Fox 0", then
  // "+981" and "Fox 1".
  for (let i = 0; i < 2; i++) {
    const database = await openDatabase(sqliteIn(folder));
    const accounts = new Accounts(database);
    expect(await accounts.find("a")).toMatchObject({ publicId: "b", phone: "+98", createdAt: 1 });
    expect(await accounts.rename(await accounts.create(`+98${i}`), `Fox ${i}`)).toBe(true);
    await database.destroy();
  }
  // The mask drops the bits for the file type. The file existed before `sqliteIn` ran, so only its
  // `chmodSync` can have set this mode.
  expect(statSync(file).mode & 0o777).toBe(0o600);
});

test("an old build refuses the data of a newer one", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const database = await openDatabase(sqliteIn(folder));
  // The migrator fails when a recorded migration is not among those it is given. `openDatabase`
  // recognises that message and throws `UnusableData` instead.
  await sql`INSERT INTO kysely_migration VALUES ('999 later', '2030-01-01')`.execute(database);
  // Releases the lock, so that the next opening fails because of the migration and not because of
  // another server.
  await database.destroy();
  const opening = openDatabase(sqliteIn(folder));
  await expect(opening).rejects.toThrow("restore a backup");
  await expect(opening).rejects.toThrow(UnusableData);
});

test.each(databases)("old data is migrated on $database", async ({ serverOptions }) => {
  const openMemory = () => new SqliteDialect({ database: new SqliteDatabase(":memory:") });
  const dialect = serverOptions().dialect ?? openMemory();
  const database = new Kysely<Tables>({ dialect, plugins: [new CamelCasePlugin()] });
  const migrator = new Migrator({
    db: database,
    provider: { getMigrations: async () => migrations },
  });
  // Stops before the steps that compute name keys and seeds, so that the rows below are inserted
  // in the old form.
  await migrator.migrateTo("012 lists in their order");
  // The accounts are ordered by age. Old versions used the name itself as the key.
  const names = ["كيا٤", "کیا۴", "علی", "عل\u0649", "علـي", "fox", null];
  // Ids fall from "9" to "3" while `createdAt` rises from 0 to 6. A migration that took the order
  // of the ids for the age would keep the wrong names.
  const accounts = names.map((name, i) => ({
    id: `${9 - i}`,
    publicId: `${i}`,
    phone: `${i}`,
    displayName: name,
    nameKey: name,
    isDisabled: 0,
    createdAt: i,
  }));
  await database.insertInto("accounts").values(accounts).execute();
  const gameMap = GameMapType.World;
  const win = { playerId: "9", gameMap, difficulty: "Hard", provenAt: 1 };
  // The first two ids have the same `stringHash`, so three wins must lead to only two seeds.
  const wins = ["AaAaAaAa", "BBAaAaAa", "Ab000000"].map((gameId) => ({ gameId, ...win }));
  await database.insertInto("soloWins").values(wins).execute();
  // Builds that did not migrate in a transaction could be interrupted before a migration counted.
  for (const name of ["014 seeds of victories", "015 shares of the archive"]) {
    // Calls the step directly, so the migrator does not record it and runs it again below. Both
    // steps must therefore tolerate their own results.
    await migrations[name].up(database);
  }

  // The migrator returns a failure instead of throwing it, so the test has to look at `error`.
  const { error } = await migrator.migrateToLatest();
  expect(error).toBeUndefined();
  const migrated = database.selectFrom("accounts").select(["displayName", "nameKey"]);
  // Of names that look the same, the oldest account keeps the key: 0 wins over 1, and 2 over 3 and
  // 4. "fox" has no rival. The others lose their key but keep their display name.
  expect(await migrated.orderBy("createdAt").execute()).toEqual(
    names.map((displayName, i) => ({
      displayName,
      nameKey: displayName && [0, 2, 5].includes(i) ? nameKey(displayName) : null,
    })),
  );
  const seeds = await database.selectFrom("soloSeeds").selectAll().orderBy("seed").execute();
  // Without a comparison function, `sort` would order the numbers as text, unlike the query.
  const expected = [stringHash("AaAaAaAa"), stringHash("Ab000000")].sort((a, b) => a - b);
  expect(seeds).toEqual(expected.map((seed) => ({ seed, gameMap })));
  await database.destroy();
});

test("a server that is killed while it migrates can start again", async () => {
  const parent = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  const { prepare } = SqliteDatabase.prototype;
  let killedAfter = 0;
  // Each round takes a new folder and lets one more statement through, until a migration
  // completes. So the kill happens once before every statement.
  for (let isKilled = true; isKilled; killedAfter++) {
    const folder = join(parent, `${killedAfter}`);
    // Must come before the spy, so that the statements which take the lock are not counted.
    const dialect = sqliteIn(folder);
    let statements = 0;
    // A `function` and not an arrow, because `prepare` needs the database as `this`. With
    // `killedAfter` at 2, the first two statements run and all later ones throw.
    const spy = vi.spyOn(SqliteDatabase.prototype, "prepare").mockImplementation(function (
      this: SqliteDatabase.Database,
      sql,
    ) {
      // Also stops the rollback, which a killed process would not send.
      if (statements++ >= killedAfter) throw new Error("killed");
      return prepare.call(this, sql);
    });
    const killed = await openDatabase(dialect).catch(() => undefined);
    isKilled = !killed;
    await killed?.destroy();
    spy.mockRestore();
    // The actual check: this throws if the interrupted migration left something that cannot be
    // repeated.
    await (await openDatabase(sqliteIn(folder))).destroy();
  }
  // Guards against a spy that has no effect. The loop would then end after one round, with
  // `killedAfter` at 1.
  expect(killedAfter).toBeGreaterThan(Object.keys(migrations).length);
});

test("a second server cannot open the database of the first", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const database = await openDatabase(sqliteIn(folder));
  // `sqliteIn` takes the lock itself and throws at once, before any migration.
  expect(() => sqliteIn(folder)).toThrow("Another server");
  await database.destroy();
});

test("the process survives when PostgreSQL closes its connections", async () => {
  const sockets: Socket[] = [];
  const welcome = Buffer.from("R\0\0\0\x08\0\0\0\0Z\0\0\0\x05I", "latin1");
  // Answers only the first message of a connection. That is enough for `pg` to treat it as ready,
  // and the test sends no queries.
  const postgres = createServer((socket) => {
    sockets.push(socket);
    socket.once("data", () => socket.write(welcome));
  });
  await once(postgres.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void postgres.close());
  const { port } = postgres.address() as AddressInfo;
  const lock = { take: async () => {}, waitUntilHeld: async () => {}, release: async () => {} };
  const url = `postgres://quellmark@127.0.0.1:${port}/quellmark`;
  const driver = (await postgresAt(url, lock)).createDriver();
  await driver.init();
  const useConnection = async () => driver.releaseConnection(await driver.acquireConnection());

  // This connection stays taken, so the next line has to open a second one, which then lies idle
  // in the pool. Both kinds report a loss through different listeners.
  const connectionInUse = await driver.acquireConnection();
  await useConnection();
  for (const socket of sockets) socket.destroy();
  // The pool may notice the loss a little later and hand out the dead idle connection until then.
  // Once it has dropped it, a third socket is opened.
  await expect
    .poll(async () => {
      await useConnection();
      return sockets.length;
    })
    .toBe(3);
  await driver.releaseConnection(connectionInUse);
  await driver.destroy();
});
