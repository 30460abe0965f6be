import { PGlite, types } from "@electric-sql/pglite";
import {
  CompiledQuery,
  type DatabaseConnection,
  type Dialect,
  type Driver,
  PostgresAdapter,
  PostgresIntrospector,
  PostgresQueryCompiler,
} from "kysely";
import { onTestFinished } from "vitest";
import type { ServerOptions } from "../startServer";

/** For `describe.each`: the server has to behave the same on all of these databases. */
export const databases: readonly { database: string; serverOptions(): ServerOptions }[] = [
  { database: "SQLite", serverOptions: () => ({}) },
  { database: "PostgreSQL", serverOptions: () => ({ dialect: openPostgres() }) },
];

let started: PGlite | undefined;

/**
 * A PostgreSQL in the process of the test. It takes seconds to start, so all tests of a file share
 * one, which is emptied after each test.
 */
function openPostgres(): Dialect {
  started ??= new PGlite({ parsers: { [types.INT8]: Number } });
  const postgres = started;
  onTestFinished(async () => {
    await postgres.exec("DROP SCHEMA public CASCADE; CREATE SCHEMA public");
  });
  return {
    createAdapter: () => new PostgresAdapter(),
    createDriver: () => new OneConnectionDriver(postgres),
    createIntrospector: (database) => new PostgresIntrospector(database),
    createQueryCompiler: () => new PostgresQueryCompiler(),
  };
}

/** There is one connection, so each query waits for the end of a transaction. */
class OneConnectionDriver implements Driver {
  private isFree = Promise.resolve();
  private free = () => {};

  constructor(private readonly postgres: PGlite) {}

  async acquireConnection(): Promise<DatabaseConnection> {
    const wasFree = this.isFree;
    let free = () => {};
    this.isFree = new Promise((resolve) => {
      free = resolve;
    });
    await wasFree;
    this.free = free;
    return {
      executeQuery: async <Row>({ sql, parameters }: CompiledQuery) => {
        const { rows, affectedRows = 0 } = await this.postgres.query<Row>(sql, [...parameters]);
        return { rows, numAffectedRows: BigInt(affectedRows) };
      },
      streamQuery: () => {
        throw new Error("Streaming is not supported in tests.");
      },
    };
  }

  async beginTransaction(connection: DatabaseConnection): Promise<void> {
    await connection.executeQuery(CompiledQuery.raw("begin"));
  }

  async commitTransaction(connection: DatabaseConnection): Promise<void> {
    await connection.executeQuery(CompiledQuery.raw("commit"));
  }

  async rollbackTransaction(connection: DatabaseConnection): Promise<void> {
    await connection.executeQuery(CompiledQuery.raw("rollback"));
  }

  async releaseConnection(): Promise<void> {
    this.free();
  }

  async init(): Promise<void> {}

  async destroy(): Promise<void> {}
}
