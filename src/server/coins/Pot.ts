import type { Transaction, Updateable } from "kysely";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { lendCoins } from "./guestCoins";
import { book, type CoinEntry, TooFewCoins, undo } from "./Ledger";

/** Coins that a player has paid for a match and not got back. */
export interface Stake {
  playerId: string;
  purpose: "entry fee" | "takeover";
  coins: number;
}

type Entries = Omit<CoinEntry, "gameId">[];
type PotChange = Updateable<Tables["pots"]>;

/**
 * The coins that players have paid for one match. Each change locks the pot and reads what has been
 * paid so far, so that repeated payments and refunds have no effect.
 */
export class Pot {
  constructor(
    private readonly database: Database,
    private readonly gameId: string,
  ) {}

  /** False when the player has too few coins. */
  async pay(stake: Stake): Promise<boolean> {
    const { gameId } = this;
    const { playerId, purpose } = stake;
    try {
      const isOpen = await this.change(async (stakes, transaction) => {
        const hasPaid = stakes.some((one) => one.playerId === playerId && one.purpose === purpose);
        if (hasPaid) return;
        await lendCoins(transaction, playerId, stake.coins);
        await book(transaction, { ...paymentOf(stake), gameId });
      });
      if (!isOpen) throw new Error("The match has been settled.");
      return true;
    } catch (error) {
      if (error instanceof TooFewCoins) return false;
      throw error;
    }
  }

  /** The players whose entry fee is in the pot. */
  async payers(): Promise<string[]> {
    const stakes = await this.stakes(this.database);
    return stakes.flatMap(({ playerId, purpose }) => (purpose === "entry fee" ? playerId : []));
  }

  async giveBack(isIncluded: (stake: Stake) => boolean, potChange?: PotChange): Promise<void> {
    await this.change(async (stakes, transaction) => {
      await undo(transaction, this.gameId, stakes.filter(isIncluded).map(paymentOf));
    }, potChange);
  }

  /** Marks the pot, so that a later process settles it if this one stops. */
  async beginSettlement(): Promise<void> {
    await this.change(async () => {}, { status: "processing" });
  }

  async isBeingSettled(): Promise<boolean> {
    const pot = await this.database
      .selectFrom("pots")
      .select("status")
      .where("gameId", "=", this.gameId)
      .executeTakeFirst();
    return pot?.status === "processing";
  }

  /** Refunds everything, for a match that was not finished or has no known winner. */
  async dissolve(reason: string): Promise<void> {
    await this.giveBack(() => true, { status: "completed", outcome: "refunded_void", reason });
  }

  /** Pays these entries and closes the pot. The house keeps the rest. */
  async settle(entriesFor: (stakes: readonly Stake[]) => Entries): Promise<void> {
    const { gameId } = this;
    await this.change(
      async (stakes, transaction) => {
        await book(transaction, ...entriesFor(stakes).map((entry) => ({ ...entry, gameId })));
      },
      { status: "completed", outcome: "settled" },
    );
  }

  /** False when the pot was closed before. Then nothing changes. */
  private change(
    act: (stakes: Stake[], transaction: Transaction<Tables>) => Promise<void>,
    potChange?: PotChange,
  ): Promise<boolean> {
    const { gameId } = this;
    return this.database.transaction().execute(async (transaction) => {
      const { status } = await transaction
        .insertInto("pots")
        .values({ gameId, status: "pending" })
        // Changes nothing, but locks the row.
        .onConflict((conflict) => conflict.column("gameId").doUpdateSet({ gameId }))
        .returning("status")
        .executeTakeFirstOrThrow();
      if (status === "completed") return false;
      await act(await this.stakes(transaction), transaction);
      if (potChange) {
        await transaction.updateTable("pots").set(potChange).where("gameId", "=", gameId).execute();
      }
      return true;
    });
  }

  private async stakes(database: Database): Promise<Stake[]> {
    const sums = await database
      .selectFrom("coinEntries")
      .select(({ fn }) => ["playerId", "purpose", fn.sum("amount").as("amount")])
      .where("gameId", "=", this.gameId)
      .groupBy(["playerId", "purpose"])
      .execute();
    return sums.flatMap(({ playerId, purpose, amount }) =>
      (purpose === "entry fee" || purpose === "takeover") && Number(amount) < 0
        ? [{ playerId, purpose, coins: -Number(amount) }]
        : [],
    );
  }
}

function paymentOf({ playerId, purpose, coins }: Stake): Entries[number] {
  return { playerId, purpose, amount: -coins };
}
