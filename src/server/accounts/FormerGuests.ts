import type { Transaction } from "kysely";
import { book, type CoinEntry, lockWallet, openWallet, TooFewCoins } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Tokens } from "./Tokens";

/**
 * Guests who have signed in. Coins that they still win belong to the account, which receives them
 * when its wallet is read.
 */
export class FormerGuests {
  constructor(
    private readonly database: Database,
    private readonly tokens: Tokens,
  ) {}

  async includes(playerId: string): Promise<boolean> {
    const found = await this.database
      .selectFrom("formerGuests")
      .select("guestId")
      .where("guestId", "=", playerId)
      .executeTakeFirst();
    return found !== undefined;
  }

  /** The guest id under which an account's owner plays while signed out. */
  async standInOf(playerId: string): Promise<string> {
    let guestId = this.tokens.guestIdOf(playerId);
    while (await this.includes(guestId)) guestId = this.tokens.guestIdOf(guestId);
    return guestId;
  }

  /** The ids of the account and of its former guests. */
  async idsOf(accountId: string): Promise<string[]> {
    const guests = await this.database
      .selectFrom("formerGuests")
      .select("guestId")
      .where("accountId", "=", accountId)
      .execute();
    return [accountId, ...guests.map(({ guestId }) => guestId)];
  }

  /** Gives the guest's coins to the account. Has an effect only once for each guest. */
  async merge(guestId: string, accountId: string): Promise<void> {
    await this.database.transaction().execute(async (transaction) => {
      const { numInsertedOrUpdatedRows } = await transaction
        .insertInto("formerGuests")
        .values({ guestId, accountId, withheld: 0 })
        .onConflict((conflict) => conflict.column("guestId").doNothing())
        .executeTakeFirst();
      if (!numInsertedOrUpdatedRows) return;
      await lockWallet(transaction, guestId);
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

  /** Moves the coins of its former guests to the account. */
  async collect(accountId: string): Promise<void> {
    // An account with a wallet keeps its starter coins when a guest is merged.
    await this.database.transaction().execute((transaction) => openWallet(transaction, accountId));
    // After an outage, the owner does not sign in again, so that the guest has to be merged here.
    const standIn = await this.standInOf(accountId);
    if (await hasWonCoins(this.database, standIn)) {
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
        // Another request has moved the coins at the same moment.
        if (!(error instanceof TooFewCoins)) throw error;
      }
    }
  }
}

/**
 * A new account takes over the guest's coins in place of starter coins. False if it has a wallet.
 */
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

async function hasWonCoins(database: Database, guestId: string): Promise<boolean> {
  const wallet = await database
    .selectFrom("wallets")
    .select("balance")
    .where("playerId", "=", guestId)
    .executeTakeFirst();
  return wallet !== undefined && wallet.balance > (await freeCoinsOf(database, guestId));
}

/**
 * The guest's starter and daily coins. Accounts don't receive them: every new guest would bring
 * more.
 */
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
  const remaining = Math.min(balance, withheld);
  const entries: CoinEntry[] = [
    { playerId: guestId, amount: -balance, purpose: "merge" },
    { playerId: accountId, amount: balance - remaining, purpose: "merge" },
  ];
  await book(transaction, ...entries.filter(({ amount }) => amount !== 0));
  await transaction
    .updateTable("formerGuests")
    .set(({ eb }) => ({ withheld: eb("withheld", "-", remaining) }))
    .where("guestId", "=", guestId)
    .execute();
}
