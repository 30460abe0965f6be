/*
 * Describes a player's wallet for the pages and defines which day counts as today. An id found
 * among the accounts is an account, and any other is treated as a guest.
 */
import type { WalletInfo } from "../../../protocol/services/account";
import type { Database } from "../../data/openDatabase";
import type { Backend } from "../Backend";

export async function walletInfo(
  playerId: string,
  { accounts, database, formerGuests, ledger }: Backend,
): Promise<WalletInfo> {
  const isAccount = (await accounts.find(playerId)) !== undefined;
  // Must run before the wallet is read, so that the balance includes what it collects.
  if (isAccount) await formerGuests.collect(playerId);
  const { balance, lastClaimOn } = await ledger.wallet(playerId);
  // A player who has never claimed has null here, which differs from any date, so the claim is
  // available.
  return {
    balance,
    kind: isAccount ? "account" : "guest",
    dailyClaimAvailable: lastClaimOn !== today(),
    lastDailyClaimOn: lastClaimOn ?? undefined,
    starterAlreadyApplied: true,
    hasStake: !isAccount && (await hasStake(database, playerId)),
  };
}

/**
 * True if the player has a coin entry in a pot that is not completed yet. One row is enough to
 * know, hence the limit.
 */
async function hasStake(database: Database, playerId: string): Promise<boolean> {
  const stake = await database
    .selectFrom("coinEntries")
    .innerJoin("pots", "pots.gameId", "coinEntries.gameId")
    .select("pots.gameId")
    .where("playerId", "=", playerId)
    .where("status", "<>", "completed")
    .limit(1)
    .executeTakeFirst();
  return stake !== undefined;
}

/** The date in UTC, so that the day changes for all players at the same moment. */
export function today(): string {
  // The first ten characters of the ISO text are the year, month and day.
  return new Date().toISOString().slice(0, 10);
}
