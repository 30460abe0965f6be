import { once } from "node:events";
import { mkdtempSync, rmSync, statSync } from "node:fs";
import { type AddressInfo, createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import SqliteDatabase from "better-sqlite3";
import { CamelCasePlugin, Kysely, Migrator, SqliteDialect } from "kysely";
import { expect, onTestFinished, test } from "vitest";
import { GameMapType } from "../../protocol/maps";
import { stringHash } from "../../protocol/textHash";
import { Accounts, nameKey } from "../accounts/Accounts";
import { databases } from "../testing/databases";
import { migrations } from "./migrations";
import { openDatabase, postgresAt, sqliteIn } from "./openDatabase";
import type { Tables } from "./Tables";

/** As the server made it before it kept matches. */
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

test("a file of the first version opens, and is nobody else's to read", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "quellmark.db");
  new SqliteDatabase(file).exec(firstSchema).close();

  for (let i = 0; i < 2; i++) {
    const database = await openDatabase(sqliteIn(folder));
    const accounts = new Accounts(database);
    expect(await accounts.find("a")).toMatchObject({ publicId: "b", phone: "+98", createdAt: 1 });
    expect(await accounts.rename(await accounts.create(`+98${i}`), `Fox ${i}`)).toBe(true);
    await database.destroy();
  }
  expect(statSync(file).mode & 0o777).toBe(0o600);
});

test.each(databases)("what older versions have kept is renewed on $database", async (place) => {
  const memory = () => new SqliteDialect({ database: new SqliteDatabase(":memory:") });
  const dialect = place.serverOptions().dialect ?? memory();
  const database = new Kysely<Tables>({ dialect, plugins: [new CamelCasePlugin()] });
  const migrator = new Migrator({
    db: database,
    provider: { getMigrations: async () => migrations },
  });
  await migrator.migrateTo("012 lists in their order");
  // From the oldest account to the youngest, with their keys of that time.
  const names = ["كيا٤", "کیا۴", "علی", "عل\u0649", "علـي", "fox", null];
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
  const wins = ["AaAaAaAa", "BBAaAaAa", "Ab000000"].map((gameId) => ({ gameId, ...win }));
  await database.insertInto("soloWins").values(wins).execute();

  const { error } = await migrator.migrateToLatest();
  expect(error).toBeUndefined();
  const renewed = database.selectFrom("accounts").select(["displayName", "nameKey"]);
  expect(await renewed.orderBy("createdAt").execute()).toEqual(
    names.map((displayName, i) => ({
      displayName,
      nameKey: displayName && [0, 2, 5].includes(i) ? nameKey(displayName) : null,
    })),
  );
  const seeds = await database.selectFrom("soloSeeds").selectAll().orderBy("seed").execute();
  const expected = [stringHash("AaAaAaAa"), stringHash("Ab000000")].sort((a, b) => a - b);
  expect(seeds).toEqual(expected.map((seed) => ({ seed, gameMap })));
  await database.destroy();
});

test("a second server does not play the matches of the first", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const database = await openDatabase(sqliteIn(folder));
  expect(() => sqliteIn(folder)).toThrow("Another server");
  await database.destroy();
});

test("a PostgreSQL that breaks off costs its lines, and not the process", async () => {
  const lines: Socket[] = [];
  const welcome = Buffer.from("R\0\0\0\x08\0\0\0\0Z\0\0\0\x05I", "latin1");
  const postgres = createServer((line) => {
    lines.push(line);
    line.once("data", () => line.write(welcome));
  });
  await once(postgres.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void postgres.close());
  const { port } = postgres.address() as AddressInfo;
  const lock = { take: async () => {}, hold: async () => {}, release: async () => {} };
  const url = `postgres://quellmark@127.0.0.1:${port}/quellmark`;
  const driver = (await postgresAt(url, lock)).createDriver();
  await driver.init();
  const use = async () => driver.releaseConnection(await driver.acquireConnection());

  const used = await driver.acquireConnection();
  await use();
  for (const line of lines) line.destroy();
  await expect
    .poll(async () => {
      await use();
      return lines.length;
    })
    .toBe(3);
  await driver.releaseConnection(used);
  await driver.destroy();
});
