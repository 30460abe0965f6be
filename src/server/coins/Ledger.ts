import { randomUUID } from "node:crypto";
import type { Transaction } from "kysely";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";

/** What a new player begins with, and what there is every day. */
const starterCoins = 100;
const dailyCoins = 20;

export interface CoinEntry {
  playerId: string;
  /** Below zero when the player pays. */
  amount: number;
  purpose: Tables["coinEntries"]["purpose"];
  /** The match that it belongs to. */
  gameId?: string;
}

export interface Wallet {
  balance: number;
  /** A day like 2027-01-31. */
  lastClaimOn: string | null;
}

export class TooFewCoins extends Error {}

/** Everybody's coins: a balance is the sum of its entries, and never below zero. */
export class Ledger {
  constructor(private readonly database: Database) {}

  wallet(playerId: string): Promise<Wallet> {
    return read(this.database, playerId);
  }

  /** Undefined when the player has had the coins of that day. */
  claimDaily(playerId: string, day: string): Promise<Wallet | undefined> {
    return this.database.transaction().execute(async (transaction) => {
      await openWallet(transaction, playerId);
      const { numUpdatedRows } = await transaction
        .updateTable("wallets")
        .set({ lastClaimOn: day })
        .where("playerId", "=", playerId)
        .where(({ eb, or }) => or([eb("lastClaimOn", "is", null), eb("lastClaimOn", "<>", day)]))
        .executeTakeFirst();
      if (numUpdatedRows === 0n) return undefined;
      await book(transaction, { playerId, amount: dailyCoins, purpose: "daily" });
      return read(transaction, playerId);
    });
  }
}

/** Throws `TooFewCoins`, which must undo the whole transaction. */
export async function book(transaction: Transaction<Tables>, entry: CoinEntry): Promise<void> {
  const { playerId, amount } = entry;
  await openWallet(transaction, playerId);
  const { numUpdatedRows } = await transaction
    .updateTable("wallets")
    .set(({ eb }) => ({ balance: eb("balance", "+", amount) }))
    .where("playerId", "=", playerId)
    .where("balance", ">=", -amount)
    .executeTakeFirst();
  if (numUpdatedRows === 0n) throw new TooFewCoins();
  await write(transaction, entry);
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
  await transaction.insertInto("coinEntries").values(row).execute();
}

/** Strangers come and go: a wallet is only written once something is done with it. */
async function read(database: Database, playerId: string): Promise<Wallet> {
  const wallet = await database
    .selectFrom("wallets")
    .select(["balance", "lastClaimOn"])
    .where("playerId", "=", playerId)
    .executeTakeFirst();
  return wallet ?? { balance: starterCoins, lastClaimOn: null };
}
