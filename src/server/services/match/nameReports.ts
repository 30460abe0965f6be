/*
 * Registers a route by which a signed-in account reports the name of another player in the same
 * match. The handler identifies the account, spends its quota, looks up both players in the match
 * and then inserts one row. The stored name comes from the target's seat, not from the request.
 */
import { z } from "zod";
import { IdSchema } from "../../../protocol/fieldSchemas";
import { isDuplicateError } from "../../data/openDatabase";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const body = z.object({
  gameId: IdSchema,
  targetClientId: IdSchema,
  /** The name on the reporter's page, which may hide the real one. Not stored. */
  reportedDisplayName: z.string().max(100),
  reason: z.string().trim().min(3).max(500),
  details: z.string().max(2000).default(""),
});
const maxReports = 20;

/** Stores reports of offensive names in a match, for the moderators. */
export function addNameReports(services: Services, backend: Backend): void {
  const { database, matches } = backend;
  const quota = new Quota(maxReports);
  services.post(
    "/w:worker(^\\d+$)/moderation/name-report",
    { schema: { body } },
    async (request) => {
      const { id: reporterId } = await signedInAccount(request.raw, backend);
      // Spent before the lookup, so a report that ends in 404 or 409 counts as well.
      quota.spend(reporterId);
      const { gameId, targetClientId, reason, details } = request.body;
      const seats = matches.find(gameId)?.seats;
      const target = seats?.withClientID(targetClientId)?.record;
      // One answer covers an unknown match, a target without a seat, a reporter without a seat and
      // a report about oneself.
      if (!target || !seats?.of(reporterId) || target.persistentId === reporterId) {
        throw new HttpError(404, "not_found", "There is no such player in your match.");
      }
      const { persistentId: targetId, username: name } = target;
      const report = { reporterId, gameId, targetId, name, reason, details, createdAt: Date.now() };
      try {
        await database.insertInto("nameReports").values(report).execute();
      } catch (error) {
        // The insert itself detects a repeated report, so two requests at the same moment cannot
        // both pass an earlier check.
        if (!isDuplicateError(error)) throw error;
        throw new HttpError(409, "duplicate", "You have reported this name already.");
      }
      return {};
    },
  );
}
