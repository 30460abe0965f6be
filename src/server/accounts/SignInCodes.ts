import { createHmac, randomBytes, randomInt, timingSafeEqual } from "node:crypto";
import type { Database } from "../data/openDatabase";
import { sharedSecret } from "../data/sharedSecret";

const minute = 60_000;
const goodForMs = 5 * minute;
/** As long as the page lets its players wait. */
const restMs = minute;
const mostTries = 5;
/** In one day. A phone that gets more is being pestered, or its codes are being guessed. */
const mostForPhone = 10;
/** In one hour. Whole towns of phones share one line. */
const mostForLine = 60;

export type CodeRefusal = "invalid_code" | "code_expired" | "code_locked" | "no_active_code";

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
    line: string,
  ): Promise<{ code: string } | { retryAfterMs: number } | "rate_limited"> {
    const now = Date.now();
    return this.database.transaction().execute(async (database) => {
      const last = await database
        .selectFrom("signInCodes")
        .select("sentAt")
        .where("phone", "=", phone)
        .where("sentAt", ">", now - restMs)
        .executeTakeFirst();
      if (last) return { retryAfterMs: last.sentAt + restMs - now };

      const day = now - 24 * 60 * minute;
      await database.deleteFrom("codeRequests").where("requestedAt", "<=", day).execute();
      const count = async (column: "phone" | "line", value: string, since: number) => {
        const { requests } = await database
          .selectFrom("codeRequests")
          .select(({ fn }) => fn.countAll().as("requests"))
          .where(column, "=", value)
          .where("requestedAt", ">", since)
          .executeTakeFirstOrThrow();
        return Number(requests);
      };
      if (
        (await count("phone", phone, day)) >= mostForPhone ||
        (await count("line", line, now - 60 * minute)) >= mostForLine
      ) {
        return "rate_limited";
      }
      await database.insertInto("codeRequests").values({ phone, line, requestedAt: now }).execute();

      const code = String(randomInt(1_000_000)).padStart(6, "0");
      const row = {
        hash: this.hash(phone, code),
        tries: 0,
        sentAt: now,
        expiresAt: now + goodForMs,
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
      return numInsertedOrUpdatedRows ? { code } : { retryAfterMs: restMs };
    });
  }

  /** For a code that could not be sent. */
  async withdraw(phone: string): Promise<void> {
    await this.database.deleteFrom("signInCodes").where("phone", "=", phone).execute();
  }

  /** Each code lets somebody in once. */
  async use(phone: string, code: string): Promise<"right" | CodeRefusal> {
    // A try is counted before it is looked at: many at once get no more of them.
    const sent = await this.database
      .updateTable("signInCodes")
      .set(({ eb }) => ({ tries: eb("tries", "+", 1) }))
      .where("phone", "=", phone)
      .returning(["hash", "tries", "expiresAt"])
      .executeTakeFirst();
    if (!sent) return "no_active_code";
    if (sent.tries > mostTries) return "code_locked";
    if (sent.expiresAt <= Date.now()) return "code_expired";
    const hash = this.hash(phone, code);
    if (!timingSafeEqual(hash, sent.hash)) return "invalid_code";
    const { numDeletedRows } = await this.database
      .deleteFrom("signInCodes")
      .where("phone", "=", phone)
      .where("hash", "=", hash)
      .executeTakeFirst();
    return numDeletedRows > 0n ? "right" : "no_active_code";
  }

  private hash(phone: string, code: string): Buffer {
    return createHmac("sha256", this.secret).update(`${phone} ${code}`).digest();
  }
}
