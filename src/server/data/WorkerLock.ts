import { setTimeout as wait } from "node:timers/promises";
import pg from "pg";
import { Occupied } from "./Occupied";

const retryMs = 250;
const answerMs = 5000;
/** An old process may still be ending, or its machine may have died. */
const patienceMs = 20_000;
/** When its connection is cut, the lock is mostly back within a moment. */
const holdMs = 2000;
const lookMs = 20;

/**
 * PostgreSQL gives up a machine that does not answer after 15 s. This side gives up after 11 s, of
 * which Node takes 10, so that there are never two who believe that they have the lock. Nothing is
 * ever asked over its line, which may be idle for as long as it likes; old versions know no limit.
 */
const keepAliveInitialDelayMillis = 1000;
const keepAlive = `
  SET tcp_keepalives_idle = 2;
  SET tcp_keepalives_interval = 5;
  SET tcp_keepalives_count = 3;
  SELECT set_config(name, '0', false) FROM pg_settings WHERE name = 'idle_session_timeout'`;

/** By this the locks are known among those of other programs. */
const family = 0x5175_656c;
const maxWorkers = 100;

/** Who counts the workers differently has other ones for the same matches. */
const findOtherCount = `
  SELECT FROM pg_locks JOIN pg_database ON pg_database.oid = database
  WHERE datname = current_database() AND locktype = 'advisory'
    AND classid = ${family} AND objid::bigint / ${maxWorkers} <> $1`;
const lockAll = `
  SELECT bool_and(pg_try_advisory_lock(${family}, $1 * ${maxWorkers} + worker)) AS "isComplete"
  FROM unnest($2::int[]) AS worker`;

/**
 * Two processes would both play the matches of a worker. The locks hang on a line of their own, and
 * go with the process.
 */
export class WorkerLock {
  private connection?: pg.Client;
  private isReleased = false;
  /** Why the last attempt to connect again has failed. */
  private lastError?: unknown;

  constructor(
    private readonly connectionString: string,
    private readonly workers: readonly number[],
    private readonly numWorkers: number,
    /** Another process has taken over. */
    private readonly onLost: (error: Error) => void,
  ) {}

  /** Without it, nothing may be written. */
  async hold(): Promise<void> {
    const until = Date.now() + holdMs;
    while (!this.connection) {
      if (this.isReleased || Date.now() > until) {
        throw new Error("PostgreSQL is out of reach.", { cause: this.lastError });
      }
      await wait(lookMs);
    }
  }

  async take(): Promise<void> {
    const until = Date.now() + patienceMs;
    for (;;) {
      const obstacle = await this.tryToTake();
      if (!obstacle) return;
      if (Date.now() > until) throw new Occupied(obstacle);
      await wait(retryMs);
    }
  }

  async release(): Promise<void> {
    const { connection } = this;
    this.isReleased = true;
    this.connection = undefined;
    await connection?.end();
  }

  /** Gives what stands against it. */
  private async tryToTake(): Promise<string | undefined> {
    const { connectionString, workers, numWorkers } = this;
    const connection = new pg.Client({
      connectionString,
      connectionTimeoutMillis: answerMs,
      query_timeout: answerMs,
      keepAlive: true,
      keepAliveInitialDelayMillis,
    });
    connection.on("error", () => {});
    try {
      await connection.connect();
      await connection.query(keepAlive);
      const taken = await connection.query(lockAll, [numWorkers, workers]);
      const others = await connection.query(findOtherCount, [numWorkers]);
      const another = "Another server on this PostgreSQL";
      if (others.rowCount) {
        return `${another} has another NUM_WORKERS. End all of them before you change it.`;
      }
      if (!taken.rows[0].isComplete) {
        return `${another} carries one of the workers ${workers}. End it, or give each its own WORKERS.`;
      }
      if (this.isReleased) return undefined;
      this.connection = connection;
      connection.once("end", () => void this.takeAgain(connection));
      return undefined;
    } finally {
      if (this.connection !== connection) await connection.end();
    }
  }

  /** PostgreSQL has been restarted, or the connection was cut. */
  private async takeAgain(lost: pg.Client): Promise<void> {
    if (this.connection !== lost) return;
    this.connection = undefined;
    this.lastError = undefined;
    while (!this.connection && !this.isReleased) {
      try {
        await this.take();
      } catch (error) {
        if (error instanceof Occupied) return this.onLost(error);
        this.lastError = error;
        await wait(retryMs);
      }
    }
  }
}
