import { addFormerGuest, hasWonCoins, moveCoins } from "../coins/guestCoins";
import { openWallet } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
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
    await this.database
      .transaction()
      .execute((transaction) => addFormerGuest(transaction, guestId, accountId));
    await this.collect(accountId);
  }

  /** Moves the coins of its former guests to the account. */
  async collect(accountId: string): Promise<void> {
    // An account with a wallet keeps its starter coins when a guest is merged.
    await this.database.transaction().execute((transaction) => openWallet(transaction, accountId));
    // During an outage, the owner plays as this guest, and no sign-in merges the guest afterwards.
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
      await this.database
        .transaction()
        .execute((transaction) => moveCoins(transaction, guestId, accountId));
    }
  }
}
