import { generateID } from "../../protocol/generateID";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";

/** In coins. */
export const inviterReward = 100;
export const inviteeReward = 50;

/** Players bring their friends, and both get something for it. */
export class Invitations {
  constructor(private readonly database: Database) {}

  async codeOf(accountId: string): Promise<string> {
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

  /** False for a code that nobody has. */
  redeem(code: string, inviteeId: string): Promise<boolean> {
    return this.database.transaction().execute(async (transaction) => {
      const inviter = await transaction
        .selectFrom("inviteCodes")
        .innerJoin("accounts", "accounts.id", "inviteCodes.accountId")
        .select("accountId")
        .where("code", "=", code.toLowerCase())
        .where("isDisabled", "=", 0)
        .executeTakeFirst();
      if (!inviter || inviter.accountId === inviteeId) return false;
      const inviterId = inviter.accountId;
      const { numInsertedOrUpdatedRows } = await transaction
        .insertInto("invitations")
        .values({ inviteeId, inviterId, createdAt: Date.now() })
        .onConflict((conflict) => conflict.column("inviteeId").doNothing())
        .executeTakeFirst();
      if (!numInsertedOrUpdatedRows) return false;
      const rewards = [
        { playerId: inviterId, amount: inviterReward },
        { playerId: inviteeId, amount: inviteeReward },
      ];
      // All take the wallets in the same order, or two of them could wait for each other.
      rewards.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
      for (const reward of rewards) await book(transaction, { ...reward, purpose: "invitation" });
      return true;
    });
  }
}
