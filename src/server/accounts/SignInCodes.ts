import { createHmac, randomBytes, randomInt, timingSafeEqual } from "node:crypto";
import type { Transaction } from "kysely";
import type { Database } from "../data/openDatabase";
import { sharedSecret } from "../data/sharedSecret";
import type { Tables } from "../data/Tables";
import { addressesOf, limitsOf, networkOf } from "../sharing/limitsOf";

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;
const validForMs = 5 * minute;
/** Pages let their players wait for the same time. */
const waitMs = minute;

/**
 * From this many codes for a phone in a day on, each is valid for an hour, and no new one is sent
 * meanwhile. So the owner has a valid code even if a stranger keeps asking.
 */
const maxQuickCodes = 6;
/** Per phone. Otherwise, one player could use up the codes of the IP address by signing in again. */
const maxDailyCodes = 50;
/** Codes per hour and IP address. Whole towns share an address. */
const maxCodes = { newPhones: 60, knownPhones: 600 };

/**
 * Wrong codes per phone and day. Strangers use up the limit of their own network, not that of the
 * phone's owner. 100 guesses are few for a million codes.
 */
const maxWrongCodes = { perNetwork: 10, total: 100 };
/**
 * Used in place of an IP address for the devices on which the phone's owner was signed in. Strangers
 * can't use up their tries.
 */
export const ownDevice = "own device";

export type CodeRefusal = "invalid_code" | "code_expired" | "no_active_code" | "rate_limited";

/** The codes in text messages, which prove that a player has the phone. */
export class SignInCodes {
  static async open(database: Database): Promise<SignInCodes> {
    const secret = await sharedSecret(database, "sign-in codes", () => randomBytes(32));
    return new SignInCodes(database, secret);
  }

  private constructor(
    private readonly database: Database,
    private readonly secret: Buffer,
  ) {}

  /** Returns a new code, how long to wait for the next one, or "rate_limited". */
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
      if (last && last.sentAt > now - waitMs) return { retryAfterMs: last.sentAt + waitMs - now };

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
      if (Number(codes) >= maxDailyCodes) return "rate_limited";
      if (await hasTooManyCodes(database, ipAddress, hasAccount)) return "rate_limited";

      const code = String(randomInt(1_000_000)).padStart(6, "0");
      const row = {
        hash: this.hash(phone, code),
        sentAt: now,
        expiresAt: now + (Number(codes) + 1 >= maxQuickCodes ? hour : validForMs),
      };
      const { numInsertedOrUpdatedRows } = await database
        .insertInto("signInCodes")
        .values({ phone, ...row })
        .onConflict((conflict) =>
          conflict
            .column("phone")
            .doUpdateSet(row)
            .where("signInCodes.sentAt", "<=", now - waitMs),
        )
        .executeTakeFirst();
      // Another request has created a code at the same moment.
      if (!numInsertedOrUpdatedRows) return { retryAfterMs: waitMs };
      await database
        .insertInto("codeRequests")
        .values({ kind: "request", phone, line: ipAddress, requestedAt: now })
        .execute();
      return { code };
    });
  }

  /** Deletes a code that could not be sent, so that it does not count. */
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

  /**
   * The right code works only once. `signIn` runs in the same transaction, so that the code still
   * works if it throws.
   */
  async use<Result>(
    phone: string,
    code: string,
    ipAddress: string,
    signIn: (transaction: Transaction<Tables>) => Promise<Result>,
  ): Promise<Result | CodeRefusal> {
    return this.database.transaction().execute(async (database) => {
      const sent = await database
        .updateTable("signInCodes")
        // Changes nothing, but locks the row, so that parallel requests get no more tries.
        .set({ phone })
        .where("phone", "=", phone)
        .returning(["hash", "expiresAt"])
        .executeTakeFirst();
      if (!sent) return "no_active_code";
      const now = Date.now();
      if (sent.expiresAt <= now) return "code_expired";
      if (await hasTooManyWrongCodes(database, phone, ipAddress)) return "rate_limited";
      if (timingSafeEqual(this.hash(phone, code), sent.hash)) {
        await database.deleteFrom("signInCodes").where("phone", "=", phone).execute();
        return signIn(database);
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

/** Codes for phones with an account do not count for the others. */
async function hasTooManyCodes(
  database: Database,
  ipAddress: string,
  hasAccount: boolean,
): Promise<boolean> {
  const { newPhones, knownPhones } = maxCodes;
  for (const { owner, max } of limitsOf(ipAddress, hasAccount ? knownPhones : newPhones)) {
    const { codes } = await database
      .selectFrom("codeRequests")
      .leftJoin("accounts", "accounts.phone", "codeRequests.phone")
      .select(({ fn }) => fn.countAll().as("codes"))
      .where("kind", "=", "request")
      .where("line", "in", addressesOf(owner))
      .where("requestedAt", ">", Date.now() - hour)
      .where("accounts.id", hasAccount ? "is not" : "is", null)
      .executeTakeFirstOrThrow();
    if (Number(codes) >= max) return true;
  }
  return false;
}

async function hasTooManyWrongCodes(
  database: Database,
  phone: string,
  ipAddress: string,
): Promise<boolean> {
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
  const { perNetwork, total } = maxWrongCodes;
  const isSameNetwork = ({ line }: { line: string }) => networkOf(line) === networkOf(ipAddress);
  const isLocked = ipAddress !== ownDevice && count(addresses) >= total;
  return isLocked || count(addresses.filter(isSameNetwork)) >= perNetwork;
}
