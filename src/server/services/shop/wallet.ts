/*
 * Shows the wallet, hands out the daily coins and tells how far the coins of a match are settled.
 * All three routes accept guests as well as accounts and refuse requests without a valid token. A
 * claim passes the check for former guests and the quota for new players before the ledger decides
 * whether today's coins are still there.
 */
import { z } from "zod";
import type { MatchCompletionStatus } from "../../../protocol/services/account";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { maxNewPlayers, Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";
import { ownerOf } from "../ownerOf";
import { requirePlayerId } from "../requirePlayerId";
import { today, walletInfo } from "./walletInfo";

const querystring = z.object({ matchId: z.string().max(64) });

export function addWallet(services: Services, backend: Backend): void {
  const { ledger, formerGuests, database } = backend;
  const newPlayers = new Quota(maxNewPlayers);

  services.get("/wallet/me", async ({ raw }) =>
    walletInfo(await requirePlayerId(raw, backend), backend),
  );

  services.post("/wallet/daily-claim", async (request) => {
    const playerId = await requirePlayerId(request.raw, backend);
    // An old guest token can outlive the change to an account. Without this check, its holder
    // could claim for the guest as well as for the account.
    if (await formerGuests.includes(playerId)) {
      throw new HttpError(403, "account_required", "You have an account now. Please sign in.");
    }
    // The first claim of a guest adds a row that is never deleted.
    if ((await ledger.wallet(playerId)).lastClaimOn === null) {
      // Charged to the owner and not to the guest id itself. Players who have claimed before skip
      // this.
      newPlayers.spend(await ownerOf(playerId, request.raw, backend));
    }
    // The ledger has the last word: a falsy result means that the coins of this UTC day are
    // already taken.
    if (!(await ledger.claimDaily(playerId, today()))) {
      throw new HttpError(409, "already_claimed", "You already have today's coins.");
    }
    return walletInfo(playerId, backend);
  });

  services.get(
    "/wallet/match-completion-status",
    { schema: { querystring } },
    async ({ raw, query }): Promise<MatchCompletionStatus> => {
      // The id is not used. The call is here because it throws for a request without a valid
      // token.
      await requirePlayerId(raw, backend);
      const { matchId } = query;
      const pot = await database
        .selectFrom("pots")
        .selectAll()
        .where("gameId", "=", matchId)
        .executeTakeFirst();
      // A match without coins has nothing to settle.
      if (!pot) return { matchId, status: "completed", outcome: "settled" };
      // Empty columns become undefined and so vanish from the JSON, and the time is sent as ISO
      // text.
      const { status, outcome, reason, spawnRefundsAt } = pot;
      return {
        matchId,
        status,
        outcome: outcome ?? undefined,
        closeReason: reason ?? undefined,
        spawnRefundsAppliedAt: spawnRefundsAt ? new Date(spawnRefundsAt).toISOString() : undefined,
      };
    },
  );
}
