import type { Transaction, Updateable } from "kysely";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { book, type CoinEntry, TooFewCoins, undo } from "./Ledger";

/** What a player has put into a match and not got back. */
export interface Stake {
  playerId: string;
  purpose: "entry fee" | "takeover";
  coins: number;
}

type Entries = Omit<CoinEntry, "gameId">[];
type News = Updateable<Tables["pots"]>;

/**
 * The coins that hang on one match. Whatever is done to it looks at what has been paid in so
 * far, with the pot to itself: paying twice and getting back twice are without effect.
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
        if (!hasPaid) await book(transaction, { ...paymentOf(stake), gameId });
      });
      if (!isOpen) throw new Error("The match has been settled.");
      return true;
    } catch (error) {
      if (error instanceof TooFewCoins) return false;
      throw error;
    }
  }

  /** Whose entry fee it holds. */
  async payers(): Promise<string[]> {
    const stakes = await this.stakes(this.database);
    return stakes.flatMap(({ playerId, purpose }) => (purpose === "entry fee" ? playerId : []));
  }

  async giveBack(isMeant: (stake: Stake) => boolean, news?: News): Promise<void> {
    await this.change(async (stakes, transaction) => {
      const payments = stakes.filter(isMeant).map(paymentOf);
      await undo(transaction, this.gameId, payments.sort(byPlayer));
    }, news);
  }

  /** Remembers that it is about to be settled, should this process not come to it. */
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

  /** The match could not be played to its end, or not be judged. */
  async dissolve(reason: string): Promise<void> {
    await this.giveBack(() => true, { status: "completed", outcome: "refunded_void", reason });
  }

  /** Ends the pot: what these entries leave in it stays with the house. */
  async settle(entriesFor: (stakes: readonly Stake[]) => Entries): Promise<void> {
    const { gameId } = this;
    await this.change(
      async (stakes, transaction) => {
        const entries = entriesFor(stakes).sort(byPlayer);
        for (const entry of entries) await book(transaction, { ...entry, gameId });
      },
      { status: "completed", outcome: "settled" },
    );
  }

  /** False when the pot was settled before. Then nothing has changed. */
  private change(
    act: (stakes: Stake[], transaction: Transaction<Tables>) => Promise<void>,
    news?: News,
  ): Promise<boolean> {
    const { gameId } = this;
    return this.database.transaction().execute(async (transaction) => {
      const { status } = await transaction
        .insertInto("pots")
        .values({ gameId, status: "pending" })
        // Changes nothing, but keeps the row to this transaction.
        .onConflict((conflict) => conflict.column("gameId").doUpdateSet({ gameId }))
        .returning("status")
        .executeTakeFirstOrThrow();
      if (status === "completed") return false;
      await act(await this.stakes(transaction), transaction);
      if (news) {
        await transaction.updateTable("pots").set(news).where("gameId", "=", gameId).execute();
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

/** All take the wallets in the same order, or two matches could wait for each other. */
function byPlayer(a: { playerId: string }, b: { playerId: string }): number {
  return a.playerId < b.playerId ? -1 : 1;
}
