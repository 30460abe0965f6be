import { randomBytes } from "node:crypto";
import type { Selectable, Transaction } from "kysely";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { giveFlare } from "../shop/Shop";
import type { CoinPack } from "./coinPacks";

export type Payment = Selectable<Tables["payments"]>;

/** What an account buys. `road` is the payment provider. */
export type Order = Pick<Payment, "accountId" | "road" | "price"> & { isElsewhere?: 1 } & (
    | { coins: number }
    | { flare: string }
  );

/** Payments with money. Each delivers its goods only once. */
export class Payments {
  constructor(private readonly database: Database) {}

  /** Returns the payment's id. It is secret: only the buyer knows it. */
  async begin(order: Order): Promise<string> {
    const id = randomBytes(24).toString("base64url");
    await this.database
      .insertInto("payments")
      .values({ ...rowOf(order), id, status: "open" })
      .execute();
    return id;
  }

  find(id: string): Promise<Payment | undefined> {
    return this.database.selectFrom("payments").selectAll().where("id", "=", id).executeTakeFirst();
  }

  /** Stores the provider's answer and delivers the goods. Only the first answer counts. */
  async settle(id: string, status: "paid" | "failed"): Promise<Payment | undefined> {
    await this.database.transaction().execute(async (transaction) => {
      const payment = await transaction
        .updateTable("payments")
        .set({ status })
        .where("id", "=", id)
        .where("status", "=", "open")
        .returningAll()
        .executeTakeFirst();
      if (payment && status === "paid") await deliver(transaction, payment);
    });
    return this.find(id);
  }

  /**
   * Delivers a pack that a phone's shop has sold. False when another account has received its
   * coins.
   */
  creditPurchase(
    accountId: string,
    provider: string,
    purchaseToken: string,
    { coins, amountRial }: CoinPack,
  ): Promise<boolean> {
    const id = `${provider}:${purchaseToken}`;
    return this.database.transaction().execute(async (transaction) => {
      const payment = await transaction
        .insertInto("payments")
        .values({
          ...rowOf({ accountId, road: provider, price: `${amountRial} IRR`, coins }),
          id,
          status: "paid",
        })
        .onConflict((conflict) => conflict.column("id").doNothing())
        .returningAll()
        .executeTakeFirst();
      if (payment) {
        await deliver(transaction, payment);
        return true;
      }
      const { accountId: owner } = await transaction
        .selectFrom("payments")
        .select("accountId")
        .where("id", "=", id)
        .executeTakeFirstOrThrow();
      return owner === accountId;
    });
  }
}

function rowOf(order: Order) {
  return { coins: 0, flare: null, isElsewhere: 0, ...order, createdAt: Date.now() };
}

async function deliver(transaction: Transaction<Tables>, payment: Payment): Promise<void> {
  const { accountId, coins, flare } = payment;
  if (flare) await giveFlare(transaction, accountId, flare);
  if (coins > 0) {
    await book(transaction, { playerId: accountId, amount: coins, purpose: "coin pack" });
  }
}
