import { createHmac, randomBytes, randomInt, timingSafeEqual } from "node:crypto";
import type { Database } from "../data/openDatabase";
import { sharedSecret } from "../data/sharedSecret";

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;
const goodForMs = 5 * minute;
/** As long as the page lets its players wait. */
const restMs = minute;

/**
 * Codes for one phone in a day. Each after these is good for an hour, and has to serve until then:
 * whoever has asked for it, the owner finds one that works.
 */
const maxQuickCodes = 6;
/** Codes in one hour for phones that have no account. Whole towns share one line. */
const maxNewPhones = 60;

/**
 * Wrong codes for one phone in a day. Its owner comes in from another line than a stranger. A
 * million codes are many for a hundred guesses.
 */
const maxWrong = { fromAddress: 10, together: 100 };

export type CodeRefusal = "invalid_code" | "code_expired" | "no_active_code" | "rate_limited";

/** The codes by which somebody proves to have a phone in hand. */
export class SignInCodes {
  static async open(database: Database): Promise<SignInCodes> {
    const secret = await sharedSecret(database, "sign-in codes", () => randomBytes(32));
    return new SignInCodes(database, secret);
  }

  private constructor(
    private readonly database: Database,
    private readonly secret: Buffer,
  ) {}

  /** A new code in place of the last one, or how long that one has to serve. */
  async create(
    phone: string,
    ipAddress: string,
    hasAccount: boolean,
  ): Promise<{ code: string } | { retryAfterMs: number } | "rate_limited"> {
    const now = Date.now();
    return this.database.transaction().execute(async (database) => {
      const last = await database
        .selectFrom("signInCodes")
        .select(["sentAt", "expiresAt"])
        .where("phone", "=", phone)
        .executeTakeFirst();
      if (last && last.sentAt > now - restMs) return { retryAfterMs: last.sentAt + restMs - now };

      await database
        .deleteFrom("codeRequests")
        .where("requestedAt", "<=", now - day)
        .execute();
      const { codes } = await database
        .selectFrom("codeRequests")
        .select(({ fn }) => fn.countAll().as("codes"))
        .where("kind", "=", "request")
        .where("phone", "=", phone)
        .executeTakeFirstOrThrow();
      if (Number(codes) >= maxQuickCodes && last && last.expiresAt > now) {
        return { retryAfterMs: last.expiresAt - now };
      }
      if (!hasAccount && (await newPhonesOf(database, ipAddress)) >= maxNewPhones) {
        return "rate_limited";
      }

      const code = String(randomInt(1_000_000)).padStart(6, "0");
      const row = {
        hash: this.hash(phone, code),
        sentAt: now,
        expiresAt: now + (Number(codes) + 1 >= maxQuickCodes ? hour : goodForMs),
      };
      const { numInsertedOrUpdatedRows } = await database
        .insertInto("signInCodes")
        .values({ phone, ...row })
        .onConflict((conflict) =>
          conflict
            .column("phone")
            .doUpdateSet(row)
            .where("signInCodes.sentAt", "<=", now - restMs),
        )
        .executeTakeFirst();
      // Somebody else has asked in the same moment.
      if (!numInsertedOrUpdatedRows) return { retryAfterMs: restMs };
      await database
        .insertInto("codeRequests")
        .values({ kind: "request", phone, line: ipAddress, requestedAt: now })
        .execute();
      return { code };
    });
  }

  /** For a code that could not be sent. It does not count. */
  async withdraw(phone: string): Promise<void> {
    await this.database.transaction().execute(async (database) => {
      const code = await database
        .deleteFrom("signInCodes")
        .where("phone", "=", phone)
        .returning("sentAt")
        .executeTakeFirst();
      if (!code) return;
      await database
        .deleteFrom("codeRequests")
        .where("kind", "=", "request")
        .where("phone", "=", phone)
        .where("requestedAt", "=", code.sentAt)
        .execute();
    });
  }

  /** Each code lets somebody in once. */
  async use(phone: string, code: string, ipAddress: string): Promise<"right" | CodeRefusal> {
    return this.database.transaction().execute(async (database) => {
      const sent = await database
        .updateTable("signInCodes")
        // Changes nothing, but keeps the row to this transaction: many at once get no more tries.
        .set({ phone })
        .where("phone", "=", phone)
        .returning(["hash", "expiresAt"])
        .executeTakeFirst();
      if (!sent) return "no_active_code";
      const now = Date.now();
      if (sent.expiresAt <= now) return "code_expired";
      if (await isClosed(database, phone, ipAddress)) return "rate_limited";
      if (timingSafeEqual(this.hash(phone, code), sent.hash)) {
        await database.deleteFrom("signInCodes").where("phone", "=", phone).execute();
        return "right";
      }
      await database
        .insertInto("codeRequests")
        .values({ kind: "wrongCode", phone, line: ipAddress, requestedAt: now })
        .execute();
      return "invalid_code";
    });
  }

  private hash(phone: string, code: string): Buffer {
    return createHmac("sha256", this.secret).update(`${phone} ${code}`).digest();
  }
}

/** How many have got a code from there in the last hour, but have not come in with it. */
async function newPhonesOf(database: Database, ipAddress: string): Promise<number> {
  const { codes } = await database
    .selectFrom("codeRequests")
    .leftJoin("accounts", "accounts.phone", "codeRequests.phone")
    .select(({ fn }) => fn.countAll().as("codes"))
    .where("kind", "=", "request")
    .where("line", "=", ipAddress)
    .where("requestedAt", ">", Date.now() - hour)
    .where("accounts.id", "is", null)
    .executeTakeFirstOrThrow();
  return Number(codes);
}

async function isClosed(database: Database, phone: string, ipAddress: string): Promise<boolean> {
  const addresses = await database
    .selectFrom("codeRequests")
    .select(({ fn }) => ["line", fn.countAll().as("attempts")])
    .where("kind", "=", "wrongCode")
    .where("phone", "=", phone)
    .where("requestedAt", ">", Date.now() - day)
    .groupBy("line")
    .execute();
  const count = (some: typeof addresses) =>
    some.reduce((total, { attempts }) => total + Number(attempts), 0);
  const { fromAddress, together } = maxWrong;
  return (
    count(addresses) >= together ||
    count(addresses.filter((one) => one.line === ipAddress)) >= fromAddress
  );
}
