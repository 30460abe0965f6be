import { setTimeout as wait } from "node:timers/promises";
import pg from "pg";
import { UnusableData } from "./UnusableData";

const retryMs = 250;
const queryTimeoutMs = 5000;
/** An old process may still be ending. After a failure of its machine, its locks stay for 17 s. */
const maxTakeMs = 20_000;
/** After a loss of the connection, the lock is usually back sooner. */
const maxWaitMs = 2000;
const pollMs = 20;

/**
 * If the network fails, this process notices it after 11 s (this delay and 10 s of Node), and
 * PostgreSQL releases the locks after 17 s. So two processes never both rely on the same lock. The
 * connection is always idle, which must not end it. Old versions have no setting for that.
 */
const keepAliveInitialDelayMillis = 1000;
const keepAlive = `
  SET tcp_keepalives_idle = 2;
  SET tcp_keepalives_interval = 5;
  SET tcp_keepalives_count = 3;
  SELECT set_config(name, '0', false) FROM pg_settings WHERE name = 'idle_session_timeout'`;

/** The first key of the locks, which tells them from the locks of other programs. */
const lockFamily = 0x5175_656c;
const maxWorkers = 100;

/** With another NUM_WORKERS, a server would assign the same matches to other workers. */
const findOtherCount = `
  SELECT FROM pg_locks JOIN pg_database ON pg_database.oid = database
  WHERE datname = current_database() AND locktype = 'advisory'
    AND classid = ${lockFamily} AND objid::bigint / ${maxWorkers} <> $1`;
const lockAll = `
  SELECT bool_and(pg_try_advisory_lock(${lockFamily}, $1 * ${maxWorkers} + worker)) AS "isComplete"
  FROM unnest($2::int[]) AS worker`;

/**
 * Keeps two processes from running the same worker. The locks belong to a separate connection, so
 * PostgreSQL releases them when the process ends.
 */
export class WorkerLock {
  private connection?: pg.Client;
  private isReleased = false;
  /** Why the last attempt to reconnect has failed. */
  private lastError?: unknown;

  constructor(
    private readonly connectionString: string,
    private readonly workers: readonly number[],
    private readonly numWorkers: number,
    /** Called when another process has taken a worker of this one. */
    private readonly onLost: (error: Error) => void,
  ) {}

  /** Call this before each use of the database. */
  async waitUntilHeld(): Promise<void> {
    const until = Date.now() + maxWaitMs;
    while (!this.connection) {
      if (this.isReleased || Date.now() > until) {
        throw new Error("PostgreSQL cannot be reached.", { cause: this.lastError });
      }
      await wait(pollMs);
    }
  }

  async take(): Promise<void> {
    const until = Date.now() + maxTakeMs;
    for (;;) {
      const obstacle = await this.tryToTake();
      if (!obstacle) return;
      if (Date.now() > until) throw new UnusableData(obstacle);
      await wait(retryMs);
    }
  }

  async release(): Promise<void> {
    const { connection } = this;
    this.isReleased = true;
    this.connection = undefined;
    await connection?.end();
  }

  /** Returns the reason if another server prevents this. */
  private async tryToTake(): Promise<string | undefined> {
    const { connectionString, workers, numWorkers } = this;
    const connection = new pg.Client({
      connectionString,
      connectionTimeoutMillis: queryTimeoutMs,
      query_timeout: queryTimeoutMs,
      keepAlive: true,
      keepAliveInitialDelayMillis,
    });
    connection.on("error", () => {});
    try {
      await connection.connect();
      await connection.query(keepAlive);
      const taken = await connection.query(lockAll, [numWorkers, workers]);
      const others = await connection.query(findOtherCount, [numWorkers]);
      const otherServer = "Another server on this PostgreSQL";
      if (others.rowCount) {
        return `${otherServer} has another NUM_WORKERS. Stop all servers before you change it.`;
      }
      if (!taken.rows[0].isComplete) {
        return `${otherServer} runs one of the workers ${workers}. Stop it, or give each server its own WORKERS.`;
      }
      if (this.isReleased) return undefined;
      this.connection = connection;
      connection.once("end", () => void this.takeAgain(connection));
      return undefined;
    } finally {
      if (this.connection !== connection) await connection.end();
    }
  }

  /** Called when PostgreSQL has restarted or the connection was lost. */
  private async takeAgain(lost: pg.Client): Promise<void> {
    if (this.connection !== lost) return;
    this.connection = undefined;
    this.lastError = undefined;
    while (!this.connection && !this.isReleased) {
      try {
        await this.take();
      } catch (error) {
        if (error instanceof UnusableData) return this.onLost(error);
        this.lastError = error;
        await wait(retryMs);
      }
    }
  }
}
