import { z } from "zod";
import type { MatchCompletionStatus } from "../../../protocol/services/account";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import { askingPlayer } from "../askingPlayer";
import type { Backend } from "../Backend";
import { limitNewRows } from "../limitNewRows";
import { today, walletInfo } from "./walletInfo";

const querystring = z.object({ matchId: z.string().max(64) });

export function addWallet(services: Services, backend: Backend): void {
  const { ledger, formerGuests, database } = backend;
  const limitRows = limitNewRows(services);

  services.get("/wallet/me", async ({ raw }) =>
    walletInfo(await askingPlayer(raw, backend), backend),
  );

  services.post("/wallet/daily-claim", async (request) => {
    const playerId = await askingPlayer(request.raw, backend);
    if (await formerGuests.includes(playerId)) {
      throw new Refusal(403, "account_required", "You have an account now. Please sign in.");
    }
    // The first claim of a guest adds a row that is never deleted.
    if ((await ledger.wallet(playerId)).lastClaimOn === null) await limitRows(request);
    if (!(await ledger.claimDaily(playerId, today()))) {
      throw new Refusal(409, "already_claimed", "You already have today's coins.");
    }
    return walletInfo(playerId, backend);
  });

  services.get(
    "/wallet/match-completion-status",
    { schema: { querystring } },
    async ({ raw, query }): Promise<MatchCompletionStatus> => {
      await askingPlayer(raw, backend);
      const { matchId } = query;
      const pot = await database
        .selectFrom("pots")
        .selectAll()
        .where("gameId", "=", matchId)
        .executeTakeFirst();
      // A match without coins has nothing to settle.
      if (!pot) return { matchId, status: "completed", outcome: "settled" };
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
