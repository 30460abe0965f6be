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
  /** Grants all cosmetics of this kind. */
  wildcardFlare: string;
  coins: number;
}

/** Sells cosmetics for coins, at the prices of the catalogue. */
export class Shop {
  constructor(
    private readonly database: Database,
    private readonly wardrobe: Wardrobe,
  ) {}

  /**
   * Undefined for a cosmetic that is not on sale. Throws `TooFewCoins`. An account pays only once
   * for each cosmetic, even if requests are repeated.
   */
  async buy(
    accountId: string,
    cosmetic: Cosmetic,
    idempotencyKey: string,
  ): Promise<{ flare: string; alreadyOwned: boolean } | undefined> {
    const offer = cosmetic.kind === "flag" ? this.flagOffer(cosmetic) : this.patternOffer(cosmetic);
    if (!offer) return undefined;
    const { flare, wildcardFlare, coins } = offer;
    if ((await this.wardrobe.flaresOf(accountId)).includes(wildcardFlare)) {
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

  /** True when the same request has bought it before, and the answer was lost. */
  private async isRepeated(accountId: string, flare: string, key: string): Promise<boolean> {
    const purchase = await this.database
      .selectFrom("purchases")
      .select("idempotencyKey")
      .where("accountId", "=", accountId)
      .where("flare", "=", flare)
      .executeTakeFirst();
    return purchase?.idempotencyKey === key;
  }

  /** Undefined when the pattern is not sold in this palette, or not without one. */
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
    return { flare: skin.flare, wildcardFlare: "pattern:*", coins: skin.pattern.coinPrice };
  }

  private flagOffer({ flagCode }: Extract<Cosmetic, { kind: "flag" }>): Offer | undefined {
    const code = flagCode.toLowerCase();
    const flag = flagCatalog.find((entry) => entry.code.toLowerCase() === code);
    const coins = flagPrice(code);
    if (!flag || flag.restricted || coins === 0) return undefined;
    return { flare: `flag:${code}`, wildcardFlare: "flag:*", coins };
  }
}

/** False when the account already has it. */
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
