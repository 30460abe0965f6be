/*
 * Stores which pattern and flag an account wants to show, and reads them back for its profile.
 * Ownership is checked at each read and not when storing, so a look appears or vanishes with the
 * account's flares while its row stays the same.
 */
import { flagCatalog, ownsFlag } from "../../protocol/cosmetics/flagCatalog";
import { resolvePatternEntitlement } from "../../protocol/cosmetics/patterns";
import type { PublicPlayerProfile } from "../../protocol/services/profile";
import type { Database } from "../data/openDatabase";
import type { Wardrobe } from "../shop/Wardrobe";

interface Look {
  pattern?: string;
  flag?: string;
}

/** The skin and the flag that players show in their profiles. */
export class FeaturedLooks {
  constructor(
    private readonly database: Database,
    private readonly wardrobe: Wardrobe,
  ) {}

  /**
   * On conflict, only the fields present in `look` are updated, so choosing a pattern keeps the
   * flag chosen before.
   */
  async choose(accountId: string, look: Look): Promise<void> {
    await this.database
      .insertInto("featuredLooks")
      .values({ accountId, ...look })
      .onConflict((conflict) => conflict.column("accountId").doUpdateSet(look))
      .execute();
  }

  /** Leaves out what the account does not own. `flares` are the account's. */
  async of(
    accountId: string,
    flares: readonly string[],
  ): Promise<PublicPlayerProfile["featuredCosmetics"]> {
    const look = await this.database
      .selectFrom("featuredLooks")
      .select(["pattern", "flag"])
      .where("accountId", "=", accountId)
      .executeTakeFirst();
    // For `pattern:waves`, the prefix is skipped, the name is `waves` and the palette stays
    // undefined.
    const [, patternName = "", palette] = look?.pattern?.split(":") ?? [];
    const { catalog } = this.wardrobe;
    const worn = resolvePatternEntitlement(patternName, palette, flares, catalog);
    // `flag:new_york` becomes `new_york`, and the comparison in lower case finds the catalog's
    // `New_York`.
    const code = look?.flag?.slice("flag:".length).toLowerCase();
    const flag = flagCatalog.find((entry) => entry.code.toLowerCase() === code);
    return {
      pattern: worn.ok ? { name: worn.pattern.name } : undefined,
      flag: flag && ownsFlag(flares, flag.code) ? { code: flag.code, name: flag.name } : undefined,
    };
  }
}
