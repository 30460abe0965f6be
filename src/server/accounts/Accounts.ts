import { randomUUID } from "node:crypto";
import type { Selectable } from "kysely";
import { generateID } from "../../protocol/generateID";
import { type Database, isDuplicateError } from "../data/openDatabase";
import type { Tables } from "../data/Tables";

export type Account = Selectable<Tables["accounts"]>;

export class Accounts {
  constructor(private readonly database: Database) {}

  /** Returns the id of the new account. */
  async create(phone: string): Promise<string> {
    const id = randomUUID();
    await this.database
      .insertInto("accounts")
      .values({ id, publicId: generateID(), phone, isDisabled: 0, createdAt: Date.now() })
      .execute();
    return id;
  }

  find(id: string): Promise<Account | undefined> {
    return this.findBy("id", id);
  }

  findBy(column: "id" | "publicId" | "phone", value: string): Promise<Account | undefined> {
    return this.database
      .selectFrom("accounts")
      .selectAll()
      .where(column, "=", value)
      .executeTakeFirst();
  }

  /** False when another account has this name, or one that looks the same. */
  async rename(id: string, displayName: string): Promise<boolean> {
    try {
      await this.database
        .updateTable("accounts")
        .set({ displayName, nameKey: nameKey(displayName) })
        .where("id", "=", id)
        .execute();
      return true;
    } catch (error) {
      if (isDuplicateError(error)) return false;
      throw error;
    }
  }
}

/**
 * The name in lower case, without spaces, invisible characters and strokes that lengthen a word.
 * Arabic letters and digits become the Persian ones that look the same. No two accounts may share
 * it.
 */
export function nameKey(displayName: string): string {
  return displayName
    .normalize("NFKC")
    .toLowerCase()
    .replace(/[\s\p{Cf}\p{Default_Ignorable_Code_Point}\u2800\u0640]/gu, "")
    .replace(/[\u064a\u0649]/g, "\u06cc")
    .replace(/\u0643/g, "\u06a9")
    .replace(/[\u0660-\u0669]/g, (digit) => String.fromCharCode(digit.charCodeAt(0) + 0x90));
}
