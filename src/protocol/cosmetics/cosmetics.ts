/*
 * Describes the cosmetics that players wear, the references they send and the catalogue of the
 * store. Small schemas for names, pattern data, flags and palettes are combined into these larger
 * ones, so each rule is written once. Pattern data is checked by decoding it, and flags by asking
 * the flag catalogue.
 */
import { z } from "zod";
import { CountSchema } from "../fieldSchemas";
import { isFlagValue } from "./flagCatalog";
import { decodePatternData, MAX_PATTERN_DATA_LENGTH } from "./PatternDecoder";

/**
 * Excludes the colon, which separates name and palette in the entitlement keys, so a valid name
 * can't be mistaken for a name with a palette.
 */
export const PatternNameSchema = z.string().regex(/^[a-z0-9_]{1,32}$/);

/**
 * `abort` stops at the length check, so a text above the limit is never decoded.
 */
export const PatternDataSchema = z
  .string()
  .max(MAX_PATTERN_DATA_LENGTH, { abort: true })
  .refine(isDecodable, "Invalid pattern");

/**
 * Turns the decoder's exception into the boolean that `refine` expects. The player sees the fixed
 * message, and the exact cause goes to the console.
 */
function isDecodable(patternData: string): boolean {
  try {
    decodePatternData(patternData);
    return true;
  } catch (error) {
    // For the player's console. On a server, strangers could fill the log.
    if ("document" in globalThis) {
      console.error(JSON.stringify(error instanceof Error ? error.message : error));
    }
    return false;
  }
}

/**
 * An empty text is valid and means no flag. The limit includes the leading "!", which leaves 127
 * characters for a custom flag.
 */
export const FlagCodeSchema = z
  .string()
  .max(128)
  .refine(isFlagValue, "Invalid flag: must be a valid country code or start with !")
  .optional();

/**
 * Colours are checked as text, not as colour values. Speed and amplitude must be above 0 and may
 * reach 10 and 360; when they are missing, no default is filled in.
 */
export const ColorPaletteSchema = z.object({
  name: z.string(),
  primaryColor: z.string(),
  secondaryColor: z.string(),
  animation: z
    .object({
      type: z.enum(["hue_shift", "pulse"]),
      speedHz: z.number().positive().max(10).optional(),
      amplitude: z.number().positive().max(360).optional(),
    })
    .optional(),
});
export type ColorPalette = z.infer<typeof ColorPaletteSchema>;

/**
 * Name and data are checked separately. Whether they belong together is known only to the
 * catalogue.
 */
export const PlayerPatternSchema = z.object({
  name: PatternNameSchema,
  patternData: PatternDataSchema,
  colorPalette: ColorPaletteSchema.optional(),
});
export type PlayerPattern = z.infer<typeof PlayerPatternSchema>;

/**
 * All fields are optional, so an empty object is a player without cosmetics.
 */
export const PlayerCosmeticsSchema = z.object({
  flag: FlagCodeSchema,
  pattern: PlayerPatternSchema.optional(),
  color: z.object({ color: z.string() }).optional(),
});
export type PlayerCosmetics = z.infer<typeof PlayerCosmeticsSchema>;

/** The cosmetics that a client asks for. The game server checks that the player owns them. */
export const PlayerCosmeticRefsSchema = z.object({
  flag: FlagCodeSchema,
  color: z.string().optional(),
  patternName: PatternNameSchema.optional(),
  patternColorPaletteName: z.string().optional(),
});
export type PlayerCosmeticRefs = z.infer<typeof PlayerCosmeticRefsSchema>;

export const ProductInfoSchema = z.object({
  productId: z.string(),
  priceId: z.string(),
  price: z.string(),
});
export type ProductInfo = z.infer<typeof ProductInfoSchema>;

/**
 * The name refers to a key of the catalogue's `colorPalettes`, where the colours are.
 */
export const PaletteRefSchema = z.object({
  name: z.string(),
  /** Archived palettes can be worn, but not bought. */
  isArchived: z.boolean(),
});
export type PaletteRef = z.infer<typeof PaletteRefSchema>;

/** A pattern in the store. */
export const PatternInfoSchema = z.object({
  name: PatternNameSchema,
  pattern: PatternDataSchema,
  colorPalettes: z.array(PaletteRefSchema).optional(),
  affiliateCode: z.string().nullable(),
  product: ProductInfoSchema.nullable(),
  coinPrice: CountSchema.optional(),
  coinPriceGroup: z.string().max(32).optional(),
  /** Whether the pattern is only worn with a palette. */
  requiresPalette: z.boolean().optional(),
});
export type PatternInfo = z.infer<typeof PatternInfoSchema>;

const flares = z.array(z.string()).optional();

/**
 * A single invalid pattern makes the whole catalogue fail. The schema doesn't compare keys with
 * names; normalizeCosmeticsCatalog makes them equal beforehand.
 */
export const CosmeticsCatalogSchema = z.object({
  skinPricingGroups: z.record(z.string(), CountSchema).optional(),
  colorPalettes: z.record(z.string(), ColorPaletteSchema).optional(),
  patterns: z.record(z.string(), PatternInfoSchema),
  /** The layers and colours of which players make custom flags. */
  flag: z
    .object({
      layers: z.record(z.string(), z.object({ name: z.string(), flares })),
      color: z.record(z.string(), z.object({ color: z.string(), name: z.string(), flares })),
    })
    .optional(),
});
export type CosmeticsCatalog = z.infer<typeof CosmeticsCatalogSchema>;
