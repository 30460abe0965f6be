import type { Transaction } from "kysely";
import type { PatternInfo } from "../../protocol/cosmetics/cosmetics";
import { flagCatalog, flagPrice } from "../../protocol/cosmetics/flagCatalog";
import { findPattern, selectedPatternKey } from "../../protocol/cosmetics/patterns";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Wardrobe } from "./Wardrobe";

export type Cosmetic =
  | { kind: "pattern"; patternName: string; colorPaletteName: string | null }
  | { kind: "flag"; flagCode: string };

interface Offer {
  flare: string;
  /** This, too, grants it. */
  wholeRange: string;
  coins: number;
}

/** Sells what there is to wear, at the prices of the catalogue. */
export class Shop {
  constructor(
    private readonly database: Database,
    private readonly wardrobe: Wardrobe,
  ) {}

  /**
   * Undefined for what is not on sale. Throws `TooFewCoins`. Each thing is bought once, however
   * often somebody asks for it.
   */
  async buy(
    accountId: string,
    cosmetic: Cosmetic,
    idempotencyKey: string,
  ): Promise<{ flare: string; alreadyOwned: boolean } | undefined> {
    const offer = cosmetic.kind === "flag" ? this.flagOffer(cosmetic) : this.patternOffer(cosmetic);
    if (!offer) return undefined;
    const { flare, wholeRange, coins } = offer;
    if ((await this.wardrobe.flaresOf(accountId)).includes(wholeRange)) {
      return { flare, alreadyOwned: true };
    }
    const isBought = await this.database.transaction().execute(async (transaction) => {
      if (!(await giveFlare(transaction, accountId, flare))) return false;
      await transaction
        .insertInto("purchases")
        .values({ accountId, flare, coins, idempotencyKey, createdAt: Date.now() })
        .execute();
      await book(transaction, { playerId: accountId, amount: -coins, purpose: "cosmetic" });
      return true;
    });
    return {
      flare,
      alreadyOwned: !isBought && !(await this.isRepeated(accountId, flare, idempotencyKey)),
    };
  }

  /** The answer to the same request got lost. */
  private async isRepeated(accountId: string, flare: string, key: string): Promise<boolean> {
    const purchase = await this.database
      .selectFrom("purchases")
      .select("idempotencyKey")
      .where("accountId", "=", accountId)
      .where("flare", "=", flare)
      .executeTakeFirst();
    return purchase?.idempotencyKey === key;
  }

  /** A pattern that can be had in this palette, or without one. */
  findSkin(
    patternName: string,
    colorPaletteName: string | null,
  ): { pattern: PatternInfo; flare: string } | undefined {
    const pattern = findPattern(this.wardrobe.catalog, patternName);
    const palette = pattern?.colorPalettes?.find(({ name }) => name === colorPaletteName);
    const isOffered =
      colorPaletteName === null ? !pattern?.requiresPalette : palette?.isArchived === false;
    if (!pattern || !isOffered) return undefined;
    return { pattern, flare: selectedPatternKey(patternName, colorPaletteName ?? undefined) };
  }

  private patternOffer(cosmetic: Extract<Cosmetic, { kind: "pattern" }>): Offer | undefined {
    const skin = this.findSkin(cosmetic.patternName, cosmetic.colorPaletteName);
    if (!skin?.pattern.coinPrice) return undefined;
    return { flare: skin.flare, wholeRange: "pattern:*", coins: skin.pattern.coinPrice };
  }

  private flagOffer({ flagCode }: Extract<Cosmetic, { kind: "flag" }>): Offer | undefined {
    const code = flagCode.toLowerCase();
    const flag = flagCatalog.find((entry) => entry.code.toLowerCase() === code);
    const coins = flagPrice(code);
    if (!flag || flag.restricted || coins === 0) return undefined;
    return { flare: `flag:${code}`, wholeRange: "flag:*", coins };
  }
}

/** False when the account has it. */
export async function giveFlare(
  transaction: Transaction<Tables>,
  accountId: string,
  flare: string,
): Promise<boolean> {
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("flares")
    .values({ accountId, flare })
    .onConflict((conflict) => conflict.columns(["accountId", "flare"]).doNothing())
    .executeTakeFirst();
  return Boolean(numInsertedOrUpdatedRows);
}
