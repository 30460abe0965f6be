/*
 * Takes a signed-in player's report about another player's name and keeps one row per reporter,
 * screen and target. The reporter's quota is charged before the target is looked up, so reports
 * about unknown players count as well. One database statement then decides whether the report is
 * new, renews an old one or is a duplicate.
 */
import { z } from "zod";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const body = z.object({
  targetPublicId: z.string().max(100),
  /** The screen on which the name was seen. */
  surface: z.literal("leaderboard"),
  reportedDisplayName: z.string().max(100),
  reason: z.string().trim().min(3).max(500),
  details: z.string().max(2000).default(""),
});
const maxReports = 20;
/**
 * Seven days in milliseconds: 7 * 24 * 3,600,000 = 604,800,000.
 */
const repeatAfterMs = 7 * 24 * 3_600_000;

/** Stores reports of offensive names outside matches, for the moderators. */
export function addDisplayNameReports(services: Services, backend: Backend): void {
  const { accounts, database } = backend;
  const quota = new Quota(maxReports);
  services.post("/moderation/name-reports", { schema: { body } }, async (request) => {
    const { id: reporterId } = await signedInAccount(request.raw, backend);
    quota.spend(reporterId);
    const { targetPublicId, surface, reason, details } = request.body;
    const target = await accounts.findBy("publicId", targetPublicId);
    // Reporting oneself gets the same answer as reporting an unknown player.
    if (!target || target.id === reporterId) {
      throw new HttpError(404, "not_found", "There is no such player.");
    }
    const createdAt = Date.now();
    // The name comes from the account at this moment, or is the public id if the player has chosen
    // none.
    const name = target.displayName ?? target.publicId;
    const report = { name, reason, details, createdAt };
    // A second report replaces the first only if that one is more than seven days old. For a
    // younger row the condition fails, nothing is written, and the count of changed rows is zero,
    // which leads to the 409 below.
    const { numInsertedOrUpdatedRows } = await database
      .insertInto("nameReports")
      // This column contains the match in other reports, and the screen in these.
      .values({ reporterId, gameId: surface, targetId: target.id, ...report })
      .onConflict((conflict) =>
        conflict
          .columns(["reporterId", "gameId", "targetId"])
          .doUpdateSet(report)
          .where("nameReports.createdAt", "<", createdAt - repeatAfterMs),
      )
      .executeTakeFirst();
    if (numInsertedOrUpdatedRows) return {};
    throw new HttpError(409, "duplicate", "You have reported this player already.");
  });
}
