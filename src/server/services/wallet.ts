import { z } from "zod";
import type { MatchCompletionStatus, WalletInfo } from "../../protocol/services/account";
import type { Wallet } from "../coins/Ledger";
import type { Services } from "../http/openServices";
import { Refusal } from "../http/Refusal";
import { askingPlayer } from "./askingPlayer";
import type { Backend } from "./Backend";

const querystring = z.object({ matchId: z.string().max(64) });

export function addWallet(services: Services, backend: Backend): void {
  const { ledger, accounts, database } = backend;

  services.get("/wallet/me", async ({ raw }) => {
    const playerId = await askingPlayer(raw, backend);
    return tell(playerId, await ledger.wallet(playerId));
  });

  services.post("/wallet/daily-claim", async ({ raw }) => {
    const playerId = await askingPlayer(raw, backend);
    const wallet = await ledger.claimDaily(playerId, today());
    if (!wallet) throw new Refusal(409, "already_claimed", "There is more tomorrow.");
    return tell(playerId, wallet);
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
      // Where no coins hang on a match, there is nothing to wait for.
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

  async function tell(playerId: string, { balance, lastClaimOn }: Wallet): Promise<WalletInfo> {
    return {
      balance,
      kind: (await accounts.find(playerId)) ? "account" : "guest",
      dailyClaimAvailable: lastClaimOn !== today(),
      lastDailyClaimOn: lastClaimOn ?? undefined,
      starterAlreadyApplied: true,
    };
  }
}

/** The day changes for everybody at the same moment. */
function today(): string {
  return new Date().toISOString().slice(0, 10);
}
