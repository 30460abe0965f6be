import { randomBytes } from "node:crypto";
import type { Selectable, Transaction } from "kysely";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { giveFlare } from "../shop/Shop";
import type { CoinPack } from "./coinPacks";

export type Payment = Selectable<Tables["payments"]>;

/** What is bought, by whom and how. */
export type Order = Pick<Payment, "accountId" | "road" | "price"> & { isElsewhere?: 1 } & (
    | { coins: number }
    | { flare: string }
  );

/** Everything that players pay with money. What they get for it, they get once. */
export class Payments {
  constructor(private readonly database: Database) {}

  /** Gives an id that only the buyer can know. */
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

  /** The gateway has said what became of it. The first word stands. */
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

  /** For a pack that a phone's shop has sold. False when another account has had its coins. */
  creditPurchase(
    accountId: string,
    road: string,
    purchaseToken: string,
    { coins, amountRial }: CoinPack,
  ): Promise<boolean> {
    const id = `${road}:${purchaseToken}`;
    return this.database.transaction().execute(async (transaction) => {
      const payment = await transaction
        .insertInto("payments")
        .values({
          ...rowOf({ accountId, road, price: `${amountRial} IRR`, coins }),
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
