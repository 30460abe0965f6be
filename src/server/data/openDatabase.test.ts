import { once } from "node:events";
import { mkdtempSync, rmSync, statSync } from "node:fs";
import { type AddressInfo, createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import SqliteDatabase from "better-sqlite3";
import { expect, onTestFinished, test } from "vitest";
import { Accounts } from "../accounts/Accounts";
import { openDatabase, postgresAt, sqliteIn } from "./openDatabase";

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
