import { randomUUID } from "node:crypto";
import type { Database } from "better-sqlite3";
import { generateID } from "../../protocol/generateID";

export interface Account {
  /** By this the game knows the player. */
  id: string;
  /** By this other players do. */
  publicId: string;
  phone: string | null;
  displayName: string | null;
  isDisabled: 0 | 1;
}

export class Accounts {
  constructor(private readonly database: Database) {}

  /** Gives the id of the new account. */
  create(phone: string): string {
    const id = randomUUID();
    this.database
      .prepare("INSERT INTO accounts (id, public_id, phone, created_at) VALUES (?, ?, ?, ?)")
      .run(id, generateID(), phone, Date.now());
    return id;
  }

  find(id: string): Account | undefined {
    return this.database
      .prepare<[string], Account>(
        `SELECT id, public_id AS publicId, phone, display_name AS displayName,
          is_disabled AS isDisabled
          FROM accounts WHERE id = ?`,
      )
      .get(id);
  }

  /** False when another account has the name, or one that looks the same. */
  rename(id: string, displayName: string): boolean {
    const { changes } = this.database
      .prepare("UPDATE OR IGNORE accounts SET display_name = ?, name_key = ? WHERE id = ?")
      .run(displayName, nameKey(displayName), id);
    return changes > 0;
  }
}

/** What is left of a name without its capitals, its blanks and its invisible signs. */
function nameKey(displayName: string): string {
  return displayName
    .normalize("NFKC")
    .toLowerCase()
    .replace(/[\s\p{Cf}]/gu, "");
}
