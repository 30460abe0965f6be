/*
 * Decides which pattern and palette a player may wear. Names are looked up in the catalogue,
 * entitlements are compared as text keys, and the result is assembled from catalogue data. The
 * resolver applies its rules from the broadest entitlement to the plain pattern, and the first
 * that fits decides.
 */
import type { ColorPalette, CosmeticsCatalog, PatternInfo, PlayerPattern } from "./cosmetics";

/** The key by which players' choices and accounts' entitlements are stored. */
export function selectedPatternKey(name: string, paletteName?: string): string {
  return paletteName ? `pattern:${name}:${paletteName}` : `pattern:${name}`;
}

/** The palette is undefined if the catalogue doesn't have it. */
export function findPlayerPattern(
  catalog: CosmeticsCatalog,
  name: string,
  paletteName: string | undefined,
): PlayerPattern | undefined {
  const pattern = findPattern(catalog, name);
  if (!pattern) return undefined;
  return { name, patternData: pattern.pattern, colorPalette: findPalette(catalog, paletteName) };
}

export function findPattern(catalog: CosmeticsCatalog, name: string): PatternInfo | undefined {
  // The name can come from a player, so inherited keys such as "constructor" must not count as
  // patterns.
  return Object.hasOwn(catalog.patterns, name) ? catalog.patterns[name] : undefined;
}

export function findPalette(
  catalog: CosmeticsCatalog,
  name: string | undefined,
): ColorPalette | undefined {
  const palettes = catalog.colorPalettes ?? {};
  return name && Object.hasOwn(palettes, name) ? palettes[name] : undefined;
}

export function patternRequiresPalette(pattern: PatternInfo): boolean {
  return pattern.requiresPalette === true;
}

export function defaultPaletteName(pattern: PatternInfo): string | undefined {
  const palettes = pattern.colorPalettes ?? [];
  // Prefers the first palette that isn't archived, then the first of all. Without palettes the
  // result is undefined.
  return (palettes.find((palette) => !palette.isArchived) ?? palettes[0])?.name;
}

/** Undefined if the pattern requires a palette that is missing. */
export function buildPlayerPattern(
  pattern: PatternInfo,
  paletteName: string | undefined,
  catalog: CosmeticsCatalog,
): PlayerPattern | undefined {
  const colorPalette = findPalette(catalog, paletteName);
  // For other patterns an unknown palette is no obstacle: they are worn without one.
  if (!colorPalette && patternRequiresPalette(pattern)) return undefined;
  return { name: pattern.name, patternData: pattern.pattern, colorPalette };
}

export type PatternEntitlement = { ok: true; pattern: PlayerPattern } | { ok: false };

/** The pattern and palette that an account with these entitlements may wear. */
export function resolvePatternEntitlement(
  name: string,
  paletteName: string | undefined,
  flares: readonly string[] | undefined,
  catalog: CosmeticsCatalog,
): PatternEntitlement {
  const pattern = findPattern(catalog, name);
  if (!pattern) return { ok: false };
  // An undefined list gives an empty set, and a repeated entitlement counts once, which matters
  // for the count of palettes below.
  const owned = new Set(flares);
  const wear = (palette: string | undefined): PatternEntitlement => {
    const worn = buildPlayerPattern(pattern, palette, catalog);
    return worn ? { ok: true, pattern: worn } : { ok: false };
  };

  // A blank name becomes undefined, so it counts as no wish.
  const wanted = paletteName?.trim() || undefined;
  if (owned.has("pattern:*")) return wear(wanted ?? defaultPaletteName(pattern));
  if (wanted && owned.has(selectedPatternKey(name, wanted))) return wear(wanted);

  // If the account owns only one palette of the pattern, this one replaces any other.
  const prefix = `${selectedPatternKey(name)}:`;
  // The colon at the end of the prefix keeps out the plain pattern and longer names:
  // "pattern:waves:" matches "pattern:waves:dawn", but not "pattern:waves2:dawn".
  const ownedPalettes = [...owned].filter((flare) => flare.startsWith(prefix));
  if (ownedPalettes.length === 1) return wear(ownedPalettes[0].slice(prefix.length));
  // With several palettes and no wish the choice is ambiguous, and owning the plain pattern as
  // well doesn't change that.
  if (ownedPalettes.length > 1 && !wanted) return { ok: false };
  // Here a wished palette isn't owned, so it is left out. A pattern that requires one is then
  // refused by `wear`.
  return owned.has(selectedPatternKey(name)) ? wear(undefined) : { ok: false };
}

export function resolveOwnedPattern(
  selected: PlayerPattern,
  flares: readonly string[] | undefined,
  catalog: CosmeticsCatalog,
): PlayerPattern | undefined {
  // Only the names of the selection are used. Pattern data and colours come from the catalogue, so
  // altered ones have no effect.
  const entitlement = resolvePatternEntitlement(
    selected.name,
    selected.colorPalette?.name,
    flares,
    catalog,
  );
  return entitlement.ok ? entitlement.pattern : undefined;
}
