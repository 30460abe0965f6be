import countries from "./countries.json";
import priceTiers from "./flag-pricing-classification.json";

export interface FlagCatalogEntry {
  /** Unique. Also the file name of the flag's picture. */
  readonly code: string;
  readonly name: string;
  readonly continent?: string;
  /** Whether players can't choose the flag. */
  readonly restricted?: boolean;
}

export const flagCatalog: readonly FlagCatalogEntry[] = countries;

export const FlagPriceTiers = {
  iranCodes: new Set(priceTiers.iranCodes),
  millionTierCodes: new Set(priceTiers.millionTierCodes),
  unMemberCodes: new Set(priceTiers.unMemberCodes),
} as const;

const selectableCodes = new Set(
  flagCatalog.filter((flag) => !flag.restricted).map((flag) => flag.code),
);

/** Whether a player may use the flag: none, a custom flag, or one of the catalogue. */
export function isFlagValue(value: string): boolean {
  return value === "" || isCustomFlag(value) || selectableCodes.has(value);
}

/** In coins. */
export function flagPrice(code: string): number {
  const flag = normalise(code);
  if (isNoFlag(flag) || isCustomFlag(flag)) return 0;
  if (FlagPriceTiers.iranCodes.has(flag)) return 10_000_000;
  if (FlagPriceTiers.millionTierCodes.has(flag)) return 1_000_000;
  if (FlagPriceTiers.unMemberCodes.has(flag)) return 100_000;
  return 10_000;
}

/** Whether an account with these entitlements may use the flag. */
export function ownsFlag(flares: readonly string[], code: string): boolean {
  const flag = normalise(code);
  return (
    isNoFlag(flag) ||
    isCustomFlag(flag) ||
    flares.some((flare) => flare === "flag:*" || flare.toLowerCase() === `flag:${flag}`)
  );
}

function normalise(code: string): string {
  return code.trim().toLowerCase();
}

function isNoFlag(code: string): boolean {
  return code === "" || code === "xx";
}

function isCustomFlag(code: string): boolean {
  return code.startsWith("!");
}
