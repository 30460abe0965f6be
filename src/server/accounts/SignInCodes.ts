import { createHmac, randomBytes, randomInt, timingSafeEqual } from "node:crypto";
import type { Database } from "../data/openDatabase";
import { sharedSecret } from "../data/sharedSecret";

const minute = 60_000;
const goodForMs = 5 * minute;
/** As long as the page lets its players wait. */
const restMs = minute;
const day = 24 * 60 * minute;

/**
 * What anybody can do to a phone from one line in a day, and from all lines together: its owner
 * comes in from another one. A million codes are many for a hundred guesses.
 */
const most = {
  request: { fromLine: 6, together: 30 },
  wrongCode: { fromLine: 10, together: 100 },
};
/** Codes in one hour, for any phones. Whole towns share one line. */
const mostForLine = 60;

type Attempt = { kind: keyof typeof most; phone: string; line: string };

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

      await database
        .deleteFrom("codeRequests")
        .where("requestedAt", "<=", now - day)
        .execute();
      const attempt: Attempt = { kind: "request", phone, line };
      const { requests } = await database
        .selectFrom("codeRequests")
        .select(({ fn }) => fn.countAll().as("requests"))
        .where("kind", "=", "request")
        .where("line", "=", line)
        .where("requestedAt", ">", now - 60 * minute)
        .executeTakeFirstOrThrow();
      if (Number(requests) >= mostForLine || (await isSpent(database, attempt))) {
        return "rate_limited";
      }
      await database
        .insertInto("codeRequests")
        .values({ ...attempt, requestedAt: now })
        .execute();

      const code = String(randomInt(1_000_000)).padStart(6, "0");
      const row = {
        hash: this.hash(phone, code),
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
  async use(phone: string, code: string, line: string): Promise<"right" | CodeRefusal> {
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
      const attempt: Attempt = { kind: "wrongCode", phone, line };
      if (await isSpent(database, attempt)) return "rate_limited";
      if (timingSafeEqual(this.hash(phone, code), sent.hash)) {
        await database.deleteFrom("signInCodes").where("phone", "=", phone).execute();
        return "right";
      }
      await database
        .insertInto("codeRequests")
        .values({ ...attempt, requestedAt: now })
        .execute();
      return "invalid_code";
    });
  }

  private hash(phone: string, code: string): Buffer {
    return createHmac("sha256", this.secret).update(`${phone} ${code}`).digest();
  }
}

async function isSpent(database: Database, { kind, phone, line }: Attempt): Promise<boolean> {
  const lines = await database
    .selectFrom("codeRequests")
    .select(({ fn }) => ["line", fn.countAll().as("attempts")])
    .where("kind", "=", kind)
    .where("phone", "=", phone)
    .where("requestedAt", ">", Date.now() - day)
    .groupBy("line")
    .execute();
  const count = (some: typeof lines) =>
    some.reduce((total, { attempts }) => total + Number(attempts), 0);
  const { fromLine, together } = most[kind];
  return count(lines) >= together || count(lines.filter((one) => one.line === line)) >= fromLine;
}
