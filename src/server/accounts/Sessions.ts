import { createHash, randomBytes } from "node:crypto";
import type { Database } from "better-sqlite3";

export const sessionSeconds = 60 * 24 * 3600;
/** Tabs that open together may send a token that one of them has just replaced. */
const overlapMs = 60_000;

/**
 * The devices on which players are signed in. A device trades its refresh token for the
 * next one, again and again. It may repeat a trade, since answers get lost. But once it has
 * shown the next token, the old one can only come from a thief, or the next one did: the
 * session ends for both.
 */
export class Sessions {
  constructor(private readonly database: Database) {}

  /** Gives the refresh token of a new session. */
  open(accountId: string): string {
    const id = randomBytes(16).toString("base64url");
    this.run("DELETE FROM sessions WHERE expires_at <= ?", Date.now());
    this.run("INSERT INTO sessions (id, account_id, expires_at) VALUES (?, ?, 0)", id, accountId);
    return this.issueToken(id, 0);
  }

  /** Null when the session is over. */
  renew(refreshToken: string): { accountId: string; refreshToken: string } | null {
    return this.database.transaction(() => this.trade(refreshToken)).immediate();
  }

  end(refreshToken: string): void {
    this.run("DELETE FROM sessions WHERE id = ?", sessionOf(refreshToken));
  }

  /** Signs the player out everywhere. */
  endAll(refreshToken: string): void {
    this.run(
      `DELETE FROM sessions
        WHERE account_id = (SELECT account_id FROM sessions WHERE id = ?)`,
      sessionOf(refreshToken),
    );
  }

  private trade(refreshToken: string): { accountId: string; refreshToken: string } | null {
    const id = sessionOf(refreshToken);
    const hash = hashOf(refreshToken);
    const now = Date.now();
    const token = this.database
      .prepare<[Buffer, number], { accountId: string; generation: number }>(
        `SELECT account_id AS accountId, generation
          FROM refresh_tokens JOIN sessions ON sessions.id = session_id
          WHERE hash = ? AND refresh_tokens.expires_at > ?`,
      )
      .get(hash, now);
    if (!token) {
      this.end(refreshToken);
      return null;
    }
    this.run("DELETE FROM refresh_tokens WHERE session_id = ? AND expires_at <= ?", id, now);
    this.run(
      `UPDATE refresh_tokens SET expires_at = min(expires_at, ?)
        WHERE session_id = ? AND generation <= ? AND hash <> ?`,
      now + overlapMs,
      id,
      token.generation,
      hash,
    );
    return {
      accountId: token.accountId,
      refreshToken: this.issueToken(id, token.generation + 1),
    };
  }

  /** Only the hash stays here: a stolen database signs nobody in. */
  private issueToken(sessionId: string, generation: number): string {
    const refreshToken = `${sessionId}.${randomBytes(32).toString("base64url")}`;
    const end = Date.now() + sessionSeconds * 1000;
    this.run(
      `INSERT INTO refresh_tokens (hash, session_id, generation, expires_at)
        VALUES (?, ?, ?, ?)`,
      hashOf(refreshToken),
      sessionId,
      generation,
      end,
    );
    this.run("UPDATE sessions SET expires_at = ? WHERE id = ?", end, sessionId);
    return refreshToken;
  }

  private run(statement: string, ...values: (string | number | Buffer)[]): void {
    this.database.prepare(statement).run(...values);
  }
}

const sessionOf = (refreshToken: string) => refreshToken.split(".")[0];
const hashOf = (refreshToken: string) => createHash("sha256").update(refreshToken).digest();
