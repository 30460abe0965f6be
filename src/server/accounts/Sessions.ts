import { createHash, randomBytes } from "node:crypto";
import type { Database } from "../data/openDatabase";
import { Quota } from "../sharing/Quota";

export const sessionSeconds = 60 * 24 * 3600;
/** New refresh tokens per session and minute. Each adds a row. */
const maxNewTokens = 60;
/** How long a replaced token still works. Tabs that open together may all send it. */
const overlapMs = 60_000;

/**
 * The devices on which players are signed in. A device replaces its refresh token again and again.
 * It may send the same token twice, since answers get lost. But an old token that arrives after its
 * successor was used means that one of them was stolen, and the session ends.
 */
export class Sessions {
  private readonly newTokens = new Quota(maxNewTokens);

  constructor(private readonly database: Database) {}

  /** Returns the refresh token of a new session. */
  async open(accountId: string): Promise<string> {
    const id = randomBytes(16).toString("base64url");
    return this.database.transaction().execute(async (database) => {
      await database.deleteFrom("sessions").where("expiresAt", "<=", Date.now()).execute();
      await database.insertInto("sessions").values({ id, accountId, expiresAt: 0 }).execute();
      return issueToken(database, id, 0);
    });
  }

  /** Null when the session has ended. */
  renew(refreshToken: string): Promise<{ accountId: string; refreshToken: string } | null> {
    return this.database
      .transaction()
      .execute((database) => replaceToken(database, refreshToken, this.newTokens));
  }

  async end(refreshToken: string): Promise<void> {
    await endSession(this.database, refreshToken);
  }

  /** Signs the player out on all devices. */
  async endAll(refreshToken: string): Promise<void> {
    await this.database
      .deleteFrom("sessions")
      .where("accountId", "=", ({ selectFrom }) =>
        selectFrom("sessions").select("accountId").where("id", "=", sessionOf(refreshToken)),
      )
      .execute();
  }
}

async function replaceToken(
  database: Database,
  refreshToken: string,
  newTokens: Quota,
): Promise<{ accountId: string; refreshToken: string } | null> {
  const sessionId = sessionOf(refreshToken);
  const hash = hashOf(refreshToken);
  const now = Date.now();
  const token = await database
    .selectFrom("refreshTokens")
    .innerJoin("sessions", "sessions.id", "refreshTokens.sessionId")
    .select(["accountId", "generation"])
    .where("hash", "=", hash)
    .where("refreshTokens.expiresAt", ">", now)
    .executeTakeFirst();
  if (!token) {
    await endSession(database, refreshToken);
    return null;
  }
  newTokens.spend(sessionId);
  await database
    .deleteFrom("refreshTokens")
    .where("sessionId", "=", sessionId)
    .where("expiresAt", "<=", now)
    .execute();
  await database
    .updateTable("refreshTokens")
    .set({ expiresAt: now + overlapMs })
    .where("sessionId", "=", sessionId)
    .where("generation", "<=", token.generation)
    .where("hash", "<>", hash)
    .where("expiresAt", ">", now + overlapMs)
    .execute();
  return {
    accountId: token.accountId,
    refreshToken: await issueToken(database, sessionId, token.generation + 1),
  };
}

async function endSession(database: Database, refreshToken: string): Promise<void> {
  await database.deleteFrom("sessions").where("id", "=", sessionOf(refreshToken)).execute();
}

/** Stores only a hash of the token: nobody can sign in with a stolen database. */
async function issueToken(
  database: Database,
  sessionId: string,
  generation: number,
): Promise<string> {
  const refreshToken = `${sessionId}.${randomBytes(32).toString("base64url")}`;
  const expiresAt = Date.now() + sessionSeconds * 1000;
  await database
    .insertInto("refreshTokens")
    .values({ hash: hashOf(refreshToken), sessionId, generation, expiresAt })
    .execute();
  await database.updateTable("sessions").set({ expiresAt }).where("id", "=", sessionId).execute();
  return refreshToken;
}

/** The session's id, which stays the same when the token is replaced. */
const sessionOf = (refreshToken: string) => refreshToken.split(".")[0];
const hashOf = (refreshToken: string) => createHash("sha256").update(refreshToken).digest();
