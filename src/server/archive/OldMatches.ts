import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import { RepeatedTask } from "../RepeatedTask";
import { dayOf } from "./Archive";

/** Few records are deleted at once, so that no turn is delayed. */
const roundMs = 10_000;
const recordsPerRound = 20;
const keptMs = 4 * 7 * 24 * 60 * 60_000;

/**
 * Deletes what is useless after some weeks: closed duels, and the records that only another build
 * could replay.
 */
export class OldMatches {
  private readonly task: RepeatedTask;
  /** Records and duels up to this time need no further check. */
  private checkedUntil = 0;

  constructor(
    private readonly database: Database,
    private readonly gitCommit: string,
    log: Log,
  ) {
    this.task = new RepeatedTask(
      roundMs,
      () => this.deleteOld(),
      (error) => log.error("old matches not deleted", {}, error),
    );
  }

  start(): void {
    this.task.wake();
  }

  stop(): Promise<void> {
    return this.task.stop();
  }

  private async deleteOld(): Promise<void> {
    const { database, checkedUntil: since } = this;
    const old = Date.now() - keptMs;
    const last = await database
      .selectFrom("gameRecords")
      .select("createdAt")
      .where("createdAt", ">", since)
      .where("createdAt", "<", old)
      .orderBy("createdAt")
      .offset(recordsPerRound - 1)
      .limit(1)
      .executeTakeFirst();
    const until = last?.createdAt ?? old;
    await database
      .deleteFrom("gameRecords")
      .where("createdAt", ">", since)
      .where("createdAt", "<=", until)
      .where("gitCommit", "<>", this.gitCommit)
      .execute();
    await database
      .deleteFrom("duels")
      .where("updatedAt", ">", since)
      .where("updatedAt", "<=", until)
      .where("openKey", "is", null)
      .execute();
    await database.deleteFrom("archiveShares").where("day", "<", dayOf(Date.now())).execute();
    this.checkedUntil = until;
  }
}
