import type { CosmeticsCatalog } from "../../../protocol/cosmetics/cosmetics";

/** The duration of each animated colour. The stylesheets must have the same durations. */
export const FLAG_COLOR_ANIMATION_MS: ReadonlyMap<string, number> = new Map([
  ["rainbow", 4000],
  ["bright-rainbow", 4000],
  ["copper-glow", 3000],
  ["silver-glow", 3000],
  ["gold-glow", 3000],
  ["neon", 3000],
  ["lava", 6000],
  ["water", 6200],
]);
const DEFAULT_ANIMATION_MS = 5000;

/**
 * Draws a flag that a player has designed. Its code is "!" and the layers from bottom to top,
 * such as "!field-red_star-white".
 */
export function renderPlayerFlag(
  code: string,
  target: HTMLElement,
  cosmetics: Pick<CosmeticsCatalog, "flag"> | null | undefined,
): void {
  if (!cosmetics) {
    console.warn("No cosmetics provided for flag", code);
    return;
  }
  if (!code.startsWith("!")) return;
  const layers = code
    .slice(1)
    .split("_")
    .flatMap((specification) => createFlagLayer(specification, cosmetics.flag) ?? []);
  target.replaceChildren(...layers);
  Object.assign(target.style, { overflow: "hidden", position: "relative", aspectRatio: "3 / 4" });
}

/** Null for an invalid layer: players can send any text, and the pages of all players draw it. */
function createFlagLayer(
  specification: string,
  flag: CosmeticsCatalog["flag"],
): HTMLElement | null {
  const [layerKey, colorKey = ""] = specification.split("-");
  const picture = lookUp(flag?.layers, layerKey)?.name ?? layerKey;
  const color = lookUp(flag?.color, colorKey)?.color ?? colorKey;
  if (!/^[\w-]+$/.test(picture) || !/^#?[\w-]+$/.test(color)) return null;

  const layer = document.createElement("div");
  const mask = `url("/flags/custom/${picture}.svg") center / contain no-repeat`;
  Object.assign(layer.style, {
    position: "absolute",
    inset: "0",
    webkitMask: mask,
    mask,
  });
  if (/^(#.*|[\da-f]{3}|[\da-f]{6})$/i.test(color)) {
    layer.style.backgroundColor = color.startsWith("#") ? color : `#${color}`;
  } else {
    layer.classList.add(`flag-color-${color}`);
    // Synchronizes the animations, so that layers with the same colour change together.
    layer.style.animationDelay = `${-(performance.now() % animationPeriod(color))}ms`;
  }
  return layer;
}

function lookUp<Entry>(table: Record<string, Entry> | undefined, key: string): Entry | undefined {
  return table && Object.hasOwn(table, key) ? table[key] : undefined;
}

function animationPeriod(color: string): number {
  const period = FLAG_COLOR_ANIMATION_MS.get(color);
  if (period === undefined) console.warn(`No animation duration for: ${color}`);
  return period ?? DEFAULT_ANIMATION_MS;
}
