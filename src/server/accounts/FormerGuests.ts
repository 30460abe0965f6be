import type { Transaction } from "kysely";
import { book, holdWallet, openWallet, TooFewCoins } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Tokens } from "./Tokens";

/**
 * Guests who have signed in. What their matches still bring them belongs to the account, and
 * comes over when somebody looks into its wallet.
 */
export class FormerGuests {
  constructor(
    private readonly database: Database,
    private readonly tokens: Tokens,
  ) {}

  async isOne(playerId: string): Promise<boolean> {
    const found = await this.database
      .selectFrom("formerGuests")
      .select("guestId")
      .where("guestId", "=", playerId)
      .executeTakeFirst();
    return found !== undefined;
  }

  /** As whom somebody plays on who has an account, but is not signed in to it. */
  async standInOf(playerId: string): Promise<string> {
    let guestId = this.tokens.guestIdOf(playerId);
    while (await this.isOne(guestId)) guestId = this.tokens.guestIdOf(guestId);
    return guestId;
  }

  /** The ids under which an account has played. */
  async idsOf(accountId: string): Promise<string[]> {
    const guests = await this.database
      .selectFrom("formerGuests")
      .select("guestId")
      .where("accountId", "=", accountId)
      .execute();
    return [accountId, ...guests.map(({ guestId }) => guestId)];
  }

  /** A guest becomes one account, once. */
  async merge(guestId: string, accountId: string): Promise<void> {
    await this.database.transaction().execute(async (transaction) => {
      const { numInsertedOrUpdatedRows } = await transaction
        .insertInto("formerGuests")
        .values({ guestId, accountId, withheld: 0 })
        .onConflict((conflict) => conflict.column("guestId").doNothing())
        .executeTakeFirst();
      if (!numInsertedOrUpdatedRows) return;
      await holdWallet(transaction, guestId);
      if (await inheritWallet(transaction, guestId, accountId)) return;
      const withheld = await freeCoinsOf(transaction, guestId);
      await transaction
        .updateTable("formerGuests")
        .set({ withheld })
        .where("guestId", "=", guestId)
        .execute();
    });
    await this.collect(accountId);
  }

  /** Brings the account what its guests have. */
  async collect(accountId: string): Promise<void> {
    // From now on it has coins of its own, which a guest's do not replace.
    await this.database.transaction().execute((transaction) => openWallet(transaction, accountId));
    // Where an account was only out of reach, nobody signs in again and brings the guest along.
    const standIn = await this.standInOf(accountId);
    if (await hasGained(this.database, standIn)) {
      await this.merge(standIn, accountId);
      return;
    }
    const guests = await this.database
      .selectFrom("formerGuests")
      .innerJoin("wallets", "wallets.playerId", "formerGuests.guestId")
      .select("guestId")
      .where("accountId", "=", accountId)
      .where("balance", ">", 0)
      .execute();
    for (const { guestId } of guests) {
      try {
        await this.database
          .transaction()
          .execute((transaction) => moveCoins(transaction, guestId, accountId));
      } catch (error) {
        // Another request has brought them over in the same moment.
        if (!(error instanceof TooFewCoins)) throw error;
      }
    }
  }
}

/** A new account begins with what the guest has, in place of a starter balance. */
async function inheritWallet(
  transaction: Transaction<Tables>,
  guestId: string,
  accountId: string,
): Promise<boolean> {
  const { lastClaimOn } = await transaction
    .selectFrom("wallets")
    .select("lastClaimOn")
    .where("playerId", "=", guestId)
    .executeTakeFirstOrThrow();
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("wallets")
    .values({ playerId: accountId, balance: 0, lastClaimOn })
    .onConflict((conflict) => conflict.column("playerId").doNothing())
    .executeTakeFirst();
  return Boolean(numInsertedOrUpdatedRows);
}

async function hasGained(database: Database, guestId: string): Promise<boolean> {
  const wallet = await database
    .selectFrom("wallets")
    .select("balance")
    .where("playerId", "=", guestId)
    .executeTakeFirst();
  return wallet !== undefined && wallet.balance > (await freeCoinsOf(database, guestId));
}

/** Else every new guest would bring the account another starter balance. */
async function freeCoinsOf(database: Database, guestId: string): Promise<number> {
  const { coins } = await database
    .selectFrom("coinEntries")
    .select(({ fn }) => fn.sum("amount").as("coins"))
    .where("playerId", "=", guestId)
    .where("purpose", "in", ["starter", "daily"])
    .executeTakeFirstOrThrow();
  return Number(coins);
}

async function moveCoins(
  transaction: Transaction<Tables>,
  guestId: string,
  accountId: string,
): Promise<void> {
  const { balance, withheld } = await transaction
    .selectFrom("formerGuests")
    .innerJoin("wallets", "wallets.playerId", "formerGuests.guestId")
    .select(["balance", "withheld"])
    .where("guestId", "=", guestId)
    .executeTakeFirstOrThrow();
  const left = Math.min(balance, withheld);
  const entries = [
    { playerId: guestId, amount: -balance },
    { playerId: accountId, amount: balance - left },
  ];
  // In the order in which matches take the wallets, or the two could wait for each other.
  entries.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
  for (const entry of entries) {
    if (entry.amount !== 0) await book(transaction, { ...entry, purpose: "merge" });
  }
  await transaction
    .updateTable("formerGuests")
    .set(({ eb }) => ({ withheld: eb("withheld", "-", left) }))
    .where("guestId", "=", guestId)
    .execute();
}
