/*
 * Checks that the queries behind two boards need neither a sort nor a scan of a whole table. It
 * runs the real reads of pages and ranks, records the statements they compile to, and then has the
 * database explain each one with its own parameters.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { CompiledQuery, DefaultQueryCompiler, sql } from "kysely";
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { Accounts } from "../accounts/Accounts";
import { openDatabase, sqliteIn } from "../data/openDatabase";
import { EventStandings } from "../events/EventStandings";
import { databases } from "../testing/databases";
import { Ratings } from "./Ratings";

/** Plans that sort or read a whole table. Closed accounts are few and have their own index. */
const slow = /TEMP B-TREE|SCAN (?!accounts USING COVERING INDEX closed_accounts)|Sort|Seq Scan/;

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("boards are read in the order of an index", async () => {
    const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const { dialect } = serverOptions();
    const database = await openDatabase(dialect ?? sqliteIn(folder));
    onTestFinished(() => database.destroy());
    const playerId = await new Accounts(database).create("+989120000000");
    const score = { points: 1, wins: 0, secondPlaces: 0, thirdPlaces: 0, eliminations: 0 };
    await database
      .insertInto("eventStandings")
      .values({ eventId: "cup", playerId, ...score, survivalMinutes: 1, scoredAt: 1 })
      .execute();

    // The spy starts after the rows are inserted, so that it records only the reads below and not
    // the setup.
    const compile = vi.spyOn(DefaultQueryCompiler.prototype, "compileQuery");
    onTestFinished(() => compile.mockRestore());
    await new Ratings(database).page("1v1", 2);
    const standings = new EventStandings(database);
    await standings.page("cup", 0, 50);
    expect(await standings.entry("cup", playerId)).toMatchObject({ rank: 1 });
    const queries = compile.mock.results.map(({ value }) => value as CompiledQuery);

    await database.transaction().execute(async (transaction) => {
      // PostgreSQL prefers to sort such short tables.
      for (const setting of dialect ? ["enable_sort", "enable_seqscan"] : []) {
        // `SET LOCAL` ends with the transaction, so the plans must be read in this same one. A
        // sort that still shows up means that no index gives the order.
        await sql`SET LOCAL ${sql.ref(setting)} = off`.execute(transaction);
      }
      for (const query of queries) {
        const explain = `EXPLAIN ${dialect ? "" : "QUERY PLAN "}${query.sql}`;
        const plan = CompiledQuery.raw(explain, [...query.parameters]);
        const { rows } = await transaction.executeQuery(plan);
        // The statement serves as the message of a failed check, since a plan alone doesn't tell
        // which query it belongs to.
        expect(JSON.stringify(rows), query.sql).not.toMatch(slow);
      }
    });
  });
});
