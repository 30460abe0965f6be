import { randomUUID } from "node:crypto";
import type { Transaction } from "kysely";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";

/** Free coins for a new player, and for each day on which a player claims them. */
const starterCoins = 100;
const dailyCoins = 20;

export interface CoinEntry {
  /** Entries with the same id become a single one, with the sum of their amounts. */
  id?: string;
  playerId: string;
  /** Negative when the player pays. */
  amount: number;
  purpose: Tables["coinEntries"]["purpose"];
  /** The match that the entry belongs to. */
  gameId?: string;
}

export interface Wallet {
  balance: number;
  /** A date like 2027-01-31. */
  lastClaimOn: string | null;
}

export class TooFewCoins extends Error {}

/** The players' wallets. A balance is the sum of the player's entries, and never negative. */
export class Ledger {
  constructor(private readonly database: Database) {}

  wallet(playerId: string): Promise<Wallet> {
    return read(this.database, playerId);
  }

  /** Undefined when the player has already claimed the coins of that day. */
  claimDaily(playerId: string, day: string): Promise<Wallet | undefined> {
    return this.database.transaction().execute(async (transaction) => {
      await lockWallets(transaction, [playerId]);
      const { numUpdatedRows } = await transaction
        .updateTable("wallets")
        .set({ lastClaimOn: day })
        .where("playerId", "=", playerId)
        // The guest may have signed in just now. The account must not get a guest's free coins.
        .where(({ exists, not, selectFrom }) =>
          not(exists(selectFrom("formerGuests").select("guestId").where("guestId", "=", playerId))),
        )
        .where(({ eb, or }) => or([eb("lastClaimOn", "is", null), eb("lastClaimOn", "<>", day)]))
        .executeTakeFirst();
      if (numUpdatedRows === 0n) return undefined;
      // A player's daily coins share one row, which keeps the table small.
      const id = `daily ${playerId}`;
      await book(transaction, { id, playerId, amount: dailyCoins, purpose: "daily" });
      return read(transaction, playerId);
    });
  }
}

/**
 * Adds entries to wallets. Throws `TooFewCoins`, which must undo the whole transaction. Call this
 * only once in a transaction, unless `lockWallets` has locked all wallets before.
 */
export async function book(
  transaction: Transaction<Tables>,
  ...entries: readonly CoinEntry[]
): Promise<void> {
  await lockWallets(transaction, playersOf(entries));
  for (const entry of entries) {
    const { playerId, amount } = entry;
    const { numUpdatedRows } = await transaction
      .updateTable("wallets")
      .set(({ eb }) => ({ balance: eb("balance", "+", amount) }))
      .where("playerId", "=", playerId)
      .where("balance", ">=", -amount)
      .executeTakeFirst();
    if (numUpdatedRows === 0n) throw new TooFewCoins();
    await write(transaction, entry);
  }
}

/**
 * Undoes what `book` has done for a match. Also deletes guests' wallets that contain only starter
 * coins, since a new wallet would be the same.
 */
export async function undo(
  transaction: Transaction<Tables>,
  gameId: string,
  entries: readonly CoinEntry[],
): Promise<void> {
  await lockWallets(transaction, playersOf(entries));
  for (const { playerId, amount } of entries) {
    await transaction
      .updateTable("wallets")
      .set(({ eb }) => ({ balance: eb("balance", "-", amount) }))
      .where("playerId", "=", playerId)
      .execute();
  }
  for (const purpose of new Set(entries.map((entry) => entry.purpose))) {
    await transaction
      .deleteFrom("coinEntries")
      .where("gameId", "=", gameId)
      .where("purpose", "=", purpose)
      .where("playerId", "in", playersOf(entries.filter((entry) => entry.purpose === purpose)))
      .execute();
  }
  const idle = await findIdlePlayers(transaction, playersOf(entries));
  if (idle.length === 0) return;
  await transaction.deleteFrom("coinEntries").where("playerId", "in", idle).execute();
  await transaction.deleteFrom("wallets").where("playerId", "in", idle).execute();
}

/**
 * Guests who have only their starter coins. Accounts and former guests are left out: a new wallet
 * would give them free coins a second time.
 */
async function findIdlePlayers(
  transaction: Transaction<Tables>,
  playerIds: readonly string[],
): Promise<string[]> {
  if (playerIds.length === 0) return [];
  const rows = await transaction
    .selectFrom("coinEntries")
    .select("playerId")
    .where("playerId", "in", playerIds)
    .where("purpose", "<>", "starter")
    .union(transaction.selectFrom("accounts").select("id as playerId").where("id", "in", playerIds))
    .union(
      transaction
        .selectFrom("formerGuests")
        .select("guestId as playerId")
        .where("guestId", "in", playerIds),
    )
    .execute();
  const others = new Set(rows.map(({ playerId }) => playerId));
  return playerIds.filter((playerId) => !others.has(playerId));
}

function playersOf(entries: readonly CoinEntry[]): string[] {
  return entries.map(({ playerId }) => playerId);
}

/**
 * Locks the wallets until the transaction ends, always in the same order, to avoid deadlocks.
 * Creates missing ones.
 */
export async function lockWallets(
  transaction: Transaction<Tables>,
  playerIds: readonly string[],
): Promise<void> {
  for (const playerId of [...playerIds].sort()) await lockWallet(transaction, playerId);
}

async function lockWallet(transaction: Transaction<Tables>, playerId: string): Promise<void> {
  const isLocked = async () => {
    const { numUpdatedRows } = await transaction
      .updateTable("wallets")
      // Changes nothing, but locks the row.
      .set({ playerId })
      .where("playerId", "=", playerId)
      .executeTakeFirst();
    return numUpdatedRows > 0n;
  };
  while (!(await isLocked())) await openWallet(transaction, playerId);
}

export async function openWallet(
  transaction: Transaction<Tables>,
  playerId: string,
): Promise<void> {
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("wallets")
    .values({ playerId, balance: starterCoins })
    .onConflict((conflict) => conflict.column("playerId").doNothing())
    .executeTakeFirst();
  if (!numInsertedOrUpdatedRows) return;
  await write(transaction, { playerId, amount: starterCoins, purpose: "starter" });
}

async function write(transaction: Transaction<Tables>, entry: CoinEntry): Promise<void> {
  const row = { id: randomUUID(), createdAt: Date.now(), ...entry };
  await transaction
    .insertInto("coinEntries")
    .values(row)
    .onConflict((conflict) =>
      conflict
        .column("id")
        .doUpdateSet(({ eb }) => ({ amount: eb("coinEntries.amount", "+", entry.amount) })),
    )
    .execute();
}

/** A wallet has no row before its first change, so that visitors leave nothing in the database. */
async function read(database: Database, playerId: string): Promise<Wallet> {
  const wallet = await database
    .selectFrom("wallets")
    .select(["balance", "lastClaimOn"])
    .where("playerId", "=", playerId)
    .executeTakeFirst();
  return wallet ?? { balance: starterCoins, lastClaimOn: null };
}
