/*
 * Describes and creates the table that holds a player's progress in a tutorial, at most one row
 * for each pair of the two; the interface and the migration must name the same columns.
 */
import type { Generated, Kysely, Migration } from "kysely";
import type { TutorialProgress } from "../../protocol/services/tutorialState";

/** Times are in milliseconds since the epoch. */
export interface TutorialTables {
  /** The progress of accounts and guests. */
  tutorials: TutorialProgress & {
    /**
     * No foreign key leads to `accounts`, so the row of a guest needs no account.
     */
    playerId: string;
    tutorialKey: string;
    startedAt: number;
    updatedAt: number;
    /**
     * `Generated` lets an insert omit the column, which is then null.
     */
    completedAt: Generated<number | null>;
    skippedAt: Generated<number | null>;
  };
}

export const tutorialMigration: Migration = {
  async up(database: Kysely<unknown>) {
    await database.schema
      .createTable("tutorials")
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("tutorialKey", "text", (column) => column.notNull())
      .addColumn("status", "text", (column) => column.notNull())
      .addColumn("currentStep", "integer", (column) => column.notNull())
      .addColumn("startedAt", "bigint", (column) => column.notNull())
      .addColumn("updatedAt", "bigint", (column) => column.notNull())
      .addColumn("completedAt", "bigint")
      .addColumn("skippedAt", "bigint")
      .addPrimaryKeyConstraint("tutorialsKey", ["playerId", "tutorialKey"])
      .execute();
  },
};
