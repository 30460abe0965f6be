import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import { Rounds } from "../Rounds";
import { dayOf } from "./Archive";

/** Little by little, so that no turn waits for it. */
const lookMs = 10_000;
const recordsPerLook = 20;
const keptMs = 4 * 7 * 24 * 60 * 60_000;

/**
 * Gives up the space of what nobody needs after some weeks: duels, and the records that only
 * another build could play again.
 */
export class OldMatches {
  private readonly rounds: Rounds;
  /** What is older has been seen to. */
  private clearedUntil = 0;

  constructor(
    private readonly database: Database,
    private readonly gitCommit: string,
    log: Log,
  ) {
    this.rounds = new Rounds(
      lookMs,
      () => this.clear(),
      (error) => log.error("old matches are not cleared", {}, error),
    );
  }

  start(): void {
    this.rounds.wake();
  }

  stop(): Promise<void> {
    return this.rounds.stop();
  }

  private async clear(): Promise<void> {
    const { database, clearedUntil: since } = this;
    const old = Date.now() - keptMs;
    const last = await database
      .selectFrom("gameRecords")
      .select("createdAt")
      .where("createdAt", ">", since)
      .where("createdAt", "<", old)
      .orderBy("createdAt")
      .offset(recordsPerLook - 1)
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
    this.clearedUntil = until;
  }
}
