/*
 * Reads and saves how far a player has come in the tutorial. A save touches only the row of the id
 * that sent it, while a read looks at the rows of all ids that formerGuests links to the player
 * and picks one. Both routes answer through findState, so the reply to a save can differ from what
 * was sent. Guest progress thus counts for the account although no row is moved here.
 */
import type { Selectable } from "kysely";
import {
  isAcknowledgedStatus,
  type ServerTutorialState,
  TUTORIAL_KEY,
  TutorialProgressSchema,
  TutorialStatusSchema,
} from "../../../protocol/services/tutorialState";
import type { TutorialTables } from "../../data/tutorialTables";
import type { Services } from "../../http/openServices";
import { maxNewPlayers, Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";
import { ownerOf } from "../ownerOf";
import { requirePlayerId } from "../requirePlayerId";

const path = `/client-state/me/tutorial/${TUTORIAL_KEY}`;
/**
 * The status "none" is the answer for players without a row, so it is refused as input and no save
 * can store it.
 */
const body = TutorialProgressSchema.extend({ status: TutorialStatusSchema.exclude(["none"]) });

/** Stores the players' progress in the tutorial, for all their devices. */
export function addTutorial(services: Services, backend: Backend): void {
  const { database, formerGuests } = backend;
  const newPlayers = new Quota(maxNewPlayers);

  // Looks only at this very id. The first save of an account counts as new even if one of its
  // former guests has a row.
  async function hasProgress(playerId: string): Promise<boolean> {
    const row = await database
      .selectFrom("tutorials")
      .select("playerId")
      .where("playerId", "=", playerId)
      .where("tutorialKey", "=", TUTORIAL_KEY)
      .executeTakeFirst();
    return row !== undefined;
  }

  /** An account has finished the tutorial if one of its former guests has. */
  async function findState(playerId: string): Promise<ServerTutorialState> {
    // With the newest row first, find returns the latest finished or skipped row, and only if
    // there is none does the newest row count. A row started at noon therefore loses to one
    // completed an hour earlier. Without rows, describe receives undefined and answers "none".
    const rows = await database
      .selectFrom("tutorials")
      .selectAll()
      .where("playerId", "in", await formerGuests.idsOf(playerId))
      .where("tutorialKey", "=", TUTORIAL_KEY)
      .orderBy("updatedAt", "desc")
      .execute();
    return describe(rows.find(({ status }) => isAcknowledgedStatus(status)) ?? rows[0]);
  }

  services.get(path, async ({ raw }) => findState(await requirePlayerId(raw, backend)));

  services.patch(path, { schema: { body } }, async (request) => {
    const { status, currentStep } = request.body;
    const playerId = await requirePlayerId(request.raw, backend);
    // Only a save that would add a row uses up quota. Later saves of the same player are free, and
    // this check must run before the insert creates the row.
    if (!(await hasProgress(playerId))) {
      newPlayers.spend(await ownerOf(playerId, request.raw, backend));
    }
    const now = Date.now();
    // These values serve both the insert and the update. The start time is left out, so an update
    // keeps the first one. A spread of false adds no key, so a skip does not overwrite an earlier
    // completion time.
    const changes = {
      status,
      currentStep,
      updatedAt: now,
      ...(status === "completed" && { completedAt: now }),
      ...(status === "skipped" && { skippedAt: now }),
    };
    await database
      .insertInto("tutorials")
      .values({ playerId, tutorialKey: TUTORIAL_KEY, startedAt: now, ...changes })
      .onConflict((conflict) => {
        // A finished status overwrites any row, but "started" overwrites only "started". If the
        // row is completed at step 6 and "started" with step 4 arrives, the condition fails and
        // the row stays as it is, without an error.
        const update = conflict.columns(["playerId", "tutorialKey"]).doUpdateSet(changes);
        // Requests can arrive out of order. A finished tutorial stays finished.
        return isAcknowledgedStatus(status)
          ? update
          : update.where("tutorials.status", "=", "started");
      })
      .execute();
    return findState(playerId);
  });
}

function describe(row: Selectable<TutorialTables["tutorials"]> | undefined): ServerTutorialState {
  if (!row) {
    return { tutorialKey: TUTORIAL_KEY, status: "none", currentStep: 0, acknowledged: false };
  }
  const { tutorialKey, status, currentStep } = row;
  const textOf = (time: number) => new Date(time).toISOString();
  // Compares with null instead of testing for truth, so that a time of 0 would still become a
  // date.
  const textOrNull = (time: number | null) => (time === null ? null : textOf(time));
  return {
    tutorialKey,
    status,
    currentStep,
    acknowledged: isAcknowledgedStatus(status),
    startedAt: textOf(row.startedAt),
    updatedAt: textOf(row.updatedAt),
    completedAt: textOrNull(row.completedAt),
    skippedAt: textOrNull(row.skippedAt),
  };
}
