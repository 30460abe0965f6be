import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { parseCosmeticsCatalog } from "../../protocol/cosmetics/catalog";
import type {
  CosmeticsCatalog,
  PlayerCosmeticRefs,
  PlayerCosmetics,
} from "../../protocol/cosmetics/cosmetics";
import { ownsFlag } from "../../protocol/cosmetics/flagCatalog";
import { resolvePatternEntitlement } from "../../protocol/cosmetics/patterns";
import type { Database } from "../data/openDatabase";

/** Excludes transparent colors, which would make a player's land invisible. */
const colorPattern = /^#([\da-f]{3}|[\da-f]{6})$/i;
const catalogFile = join("cosmetics", "cosmetics.json");

/** The catalogue of cosmetics, and the ones that each player may use. */
export class Wardrobe {
  static async open(database: Database, siteFolders: readonly string[]): Promise<Wardrobe> {
    for (const folder of siteFolders) {
      const text = await readFile(join(folder, catalogFile), "utf8").catch(() => null);
      const catalog = text && parseCosmeticsCatalog(JSON.parse(text));
      if (catalog) return new Wardrobe(database, catalog);
    }
    return new Wardrobe(database, { patterns: {} });
  }

  private constructor(
    private readonly database: Database,
    readonly catalog: CosmeticsCatalog,
  ) {}

  async flaresOf(accountId: string): Promise<string[]> {
    const rows = await this.database
      .selectFrom("flares")
      .select("flare")
      .where("accountId", "=", accountId)
      .execute();
    return rows.map(({ flare }) => flare);
  }

  /** Guests own no pattern, but may show any flag. */
  async allowedCosmetics(
    playerId: string,
    isGuest: boolean,
    { flag, color, patternName, patternColorPaletteName }: PlayerCosmeticRefs,
  ): Promise<PlayerCosmetics> {
    const flares = isGuest ? [] : await this.flaresOf(playerId);
    const worn =
      patternName === undefined
        ? undefined
        : resolvePatternEntitlement(patternName, patternColorPaletteName, flares, this.catalog);
    return {
      flag: flag && !isGuest && !ownsFlag(flares, flag) ? undefined : flag,
      pattern: worn?.ok ? worn.pattern : undefined,
      color: color && colorPattern.test(color) ? { color } : undefined,
    };
  }
}
