import type { Transaction } from "kysely";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { book, type CoinEntry, Ledger, lockWallets } from "./Ledger";

/** From now on, `FormerGuests.collect` moves the guest's coins to the account. */
export async function addFormerGuest(
  transaction: Transaction<Tables>,
  guestId: string,
  accountId: string,
): Promise<void> {
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("formerGuests")
    .values({ guestId, accountId, withheld: 0 })
    .onConflict((conflict) => conflict.column("guestId").doNothing())
    .executeTakeFirst();
  if (!numInsertedOrUpdatedRows) return;
  await lockWallets(transaction, [guestId]);
  if (await inheritWallet(transaction, guestId, accountId)) return;
  const withheld = await freeCoinsOf(transaction, guestId);
  await transaction
    .updateTable("formerGuests")
    .set({ withheld })
    .where("guestId", "=", guestId)
    .execute();
}

/**
 * Former guests keep their seats in matches, but their coins are in the account. So the account
 * lends them what is missing for a payment. Throws `TooFewCoins`.
 */
export async function lendCoins(
  transaction: Transaction<Tables>,
  playerId: string,
  price: number,
): Promise<void> {
  const guest = await transaction
    .selectFrom("formerGuests")
    .select("accountId")
    .where("guestId", "=", playerId)
    .executeTakeFirst();
  if (!guest) return;
  const { accountId } = guest;
  await lockWallets(transaction, [playerId, accountId]);
  const { balance } = await new Ledger(transaction).wallet(playerId);
  if (balance < price) await book(transaction, ...loan(playerId, accountId, price - balance));
}

/**
 * A new account takes over the guest's coins in place of starter coins. False if it has a wallet.
 */
async function inheritWallet(
  transaction: Transaction<Tables>,
  guestId: string,
  accountId: string,
): Promise<boolean> {
  const wallets = await transaction
    .selectFrom("wallets")
    .select(["playerId", "lastClaimOn"])
    .where("playerId", "in", [guestId, accountId])
    .execute();
  // The insertion would wait for a locked wallet, in another order than `lockWallets`.
  if (wallets.length > 1) return false;
  const [{ lastClaimOn }] = wallets;
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("wallets")
    .values({ playerId: accountId, balance: 0, lastClaimOn })
    .onConflict((conflict) => conflict.column("playerId").doNothing())
    .executeTakeFirst();
  return Boolean(numInsertedOrUpdatedRows);
}

export async function hasWonCoins(database: Database, guestId: string): Promise<boolean> {
  const wallet = await database
    .selectFrom("wallets")
    .select("balance")
    .where("playerId", "=", guestId)
    .executeTakeFirst();
  return wallet !== undefined && wallet.balance > (await freeCoinsOf(database, guestId));
}

/**
 * The free coins that the guest has not lost in matches yet. Accounts don't receive them: every new guest
 * would bring more.
 */
async function freeCoinsOf(database: Database, guestId: string): Promise<number> {
  const results = await database
    .selectFrom("coinEntries")
    .innerJoin("pots", "pots.gameId", "coinEntries.gameId")
    .select(({ fn }) => fn.sum("amount").as("coins"))
    .where("playerId", "=", guestId)
    // Other matches may still return the coins.
    .where("status", "=", "completed")
    .groupBy("pots.gameId")
    .execute();
  const lost = results.reduce((sum, { coins }) => sum + Math.max(0, -Number(coins)), 0);
  return Math.max(0, (await sumOf(database, guestId, ["starter", "daily"])) - lost);
}

async function sumOf(
  database: Database,
  guestId: string,
  purposes: readonly CoinEntry["purpose"][],
): Promise<number> {
  const { coins } = await database
    .selectFrom("coinEntries")
    .select(({ fn }) => fn.sum("amount").as("coins"))
    .where("playerId", "=", guestId)
    .where("purpose", "in", purposes)
    .executeTakeFirstOrThrow();
  return Number(coins);
}

export async function moveCoins(
  transaction: Transaction<Tables>,
  guestId: string,
  accountId: string,
): Promise<void> {
  await lockWallets(transaction, [guestId, accountId]);
  const { balance, withheld } = await transaction
    .selectFrom("formerGuests")
    .innerJoin("wallets", "wallets.playerId", "formerGuests.guestId")
    .select(["balance", "withheld"])
    .where("guestId", "=", guestId)
    .executeTakeFirstOrThrow();
  // Lent coins return in full. Free coins are withheld from the rest.
  const returned = Math.min(balance, await sumOf(transaction, guestId, ["loan"]));
  const own = balance - returned;
  const remaining = Math.min(own, withheld);
  const entries: CoinEntry[] = [
    ...loan(guestId, accountId, -returned),
    { playerId: guestId, amount: -own, purpose: "merge" },
    { playerId: accountId, amount: own - remaining, purpose: "merge" },
  ];
  await book(transaction, ...entries.filter(({ amount }) => amount !== 0));
  await transaction
    .updateTable("formerGuests")
    .set(({ eb }) => ({ withheld: eb("withheld", "-", remaining) }))
    .where("guestId", "=", guestId)
    .execute();
}

/** `amount` is negative when the guest returns coins. All loans to a guest share two rows. */
function loan(guestId: string, accountId: string, amount: number): CoinEntry[] {
  return [
    { id: `debt of ${guestId}`, playerId: guestId, amount, purpose: "loan" },
    { id: `loan to ${guestId}`, playerId: accountId, amount: -amount, purpose: "loan" },
  ];
}
