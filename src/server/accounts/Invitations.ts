/*
 * Gives an account one lasting invitation code and rewards both sides when it is redeemed.
 * `codeOf` creates the code on first use and later returns the stored one. `redeem` finds the
 * inviter by that code, records the invitation and books the coins in one transaction.
 */
import { generateID } from "../../protocol/generateID";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";

/** In coins. */
export const inviterReward = 100;
export const inviteeReward = 50;

/** Both players get coins when a new player signs in with an invitation code. */
export class Invitations {
  constructor(private readonly database: Database) {}

  async codeOf(accountId: string): Promise<string> {
    // A second insert for the account does nothing, so the query below reads the first code, even
    // after parallel calls.
    await this.database
      .insertInto("inviteCodes")
      .values({ accountId, code: generateID().toLowerCase() })
      .onConflict((conflict) => conflict.column("accountId").doNothing())
      .execute();
    const { code } = await this.database
      .selectFrom("inviteCodes")
      .select("code")
      .where("accountId", "=", accountId)
      .executeTakeFirstOrThrow();
    return code;
  }

  /** False for an unknown code, or a player who was invited before. */
  redeem(code: string, inviteeId: string): Promise<boolean> {
    return this.database.transaction().execute(async (transaction) => {
      const inviter = await transaction
        .selectFrom("inviteCodes")
        .innerJoin("accounts", "accounts.id", "inviteCodes.accountId")
        .select("accountId")
        .where("code", "=", code.toLowerCase())
        .where("isDisabled", "=", 0)
        .executeTakeFirst();
      // Also refuses a player's own code, and that of a disabled account.
      if (!inviter || inviter.accountId === inviteeId) return false;
      const inviterId = inviter.accountId;
      const { numInsertedOrUpdatedRows } = await transaction
        .insertInto("invitations")
        .values({ inviteeId, inviterId, createdAt: Date.now() })
        .onConflict((conflict) => conflict.column("inviteeId").doNothing())
        .executeTakeFirst();
      // No row was inserted because the invitee already has an invitation, so nothing is booked
      // twice.
      if (!numInsertedOrUpdatedRows) return false;
      // If this throws, the invitation is rolled back too, and the code can be redeemed again.
      await book(
        transaction,
        { playerId: inviterId, amount: inviterReward, purpose: "invitation" },
        { playerId: inviteeId, amount: inviteeReward, purpose: "invitation" },
      );
      return true;
    });
  }
}
