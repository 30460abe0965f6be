import type { ColorPalette, CosmeticsCatalog, PatternInfo, PlayerPattern } from "./cosmetics";

/** How a choice of pattern is stored, and how an account names what it owns. */
export function selectedPatternKey(name: string, paletteName?: string): string {
  return paletteName ? `pattern:${name}:${paletteName}` : `pattern:${name}`;
}

/** The pattern of that name in that palette, as far as the catalogue has them. */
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
  return (palettes.find((palette) => !palette.isArchived) ?? palettes[0])?.name;
}

/** The pattern as it is worn, or nothing where it lacks a palette that it needs. */
export function buildPlayerPattern(
  pattern: PatternInfo,
  paletteName: string | undefined,
  catalog: CosmeticsCatalog,
): PlayerPattern | undefined {
  const colorPalette = findPalette(catalog, paletteName);
  if (!colorPalette && patternRequiresPalette(pattern)) return undefined;
  return { name: pattern.name, patternData: pattern.pattern, colorPalette };
}

export type PatternEntitlement = { ok: true; pattern: PlayerPattern } | { ok: false };

/** Which form of a pattern an account with these entitlements may wear. */
export function resolvePatternEntitlement(
  name: string,
  paletteName: string | undefined,
  flares: readonly string[] | undefined,
  catalog: CosmeticsCatalog,
): PatternEntitlement {
  const pattern = findPattern(catalog, name);
  if (!pattern) return { ok: false };
  const owned = new Set(flares);
  const wear = (palette: string | undefined): PatternEntitlement => {
    const worn = buildPlayerPattern(pattern, palette, catalog);
    return worn ? { ok: true, pattern: worn } : { ok: false };
  };

  const wanted = paletteName?.trim() || undefined;
  if (owned.has("pattern:*")) return wear(wanted ?? defaultPaletteName(pattern));
  if (wanted && owned.has(selectedPatternKey(name, wanted))) return wear(wanted);

  // The only palette that the account owns stands in for any other.
  const prefix = `${selectedPatternKey(name)}:`;
  const ownedPalettes = [...owned].filter((flare) => flare.startsWith(prefix));
  if (ownedPalettes.length === 1) return wear(ownedPalettes[0].slice(prefix.length));
  if (ownedPalettes.length > 1 && !wanted) return { ok: false };
  return owned.has(selectedPatternKey(name)) ? wear(undefined) : { ok: false };
}

export function resolveOwnedPattern(
  selected: PlayerPattern,
  flares: readonly string[] | undefined,
  catalog: CosmeticsCatalog,
): PlayerPattern | undefined {
  const entitlement = resolvePatternEntitlement(
    selected.name,
    selected.colorPalette?.name,
    flares,
    catalog,
  );
  return entitlement.ok ? entitlement.pattern : undefined;
}
