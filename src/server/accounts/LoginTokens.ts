import { createHash, randomBytes } from "node:crypto";
import type { Database } from "../data/openDatabase";

const validForMs = 10 * 60_000;

/** Tokens for links that sign a player in once, in another browser. */
export class LoginTokens {
  constructor(private readonly database: Database) {}

  async create(accountId: string): Promise<string> {
    const token = randomBytes(32).toString("base64url");
    const now = Date.now();
    await this.database.deleteFrom("loginTokens").where("expiresAt", "<=", now).execute();
    await this.database
      .insertInto("loginTokens")
      .values({ hash: hashOf(token), accountId, expiresAt: now + validForMs })
      .execute();
    return token;
  }

  /** Returns the account's id. Undefined for a used or expired token. */
  async use(token: string): Promise<string | undefined> {
    const used = await this.database
      .deleteFrom("loginTokens")
      .where("hash", "=", hashOf(token))
      .returning(["accountId", "expiresAt"])
      .executeTakeFirst();
    return used && used.expiresAt > Date.now() ? used.accountId : undefined;
  }
}

const hashOf = (token: string) => createHash("sha256").update(token).digest();
