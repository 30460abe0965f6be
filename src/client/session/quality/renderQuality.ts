import { UserSettings } from "../../foundation/settings/UserSettings";
import { type DeviceProfile, deviceProfile, isTabHidden } from "../device/deviceProfile";

export type RenderQualityLevel = "normal" | "reduced" | "minimal";

interface QualityFactors {
  userAllowsAutoReduce?: boolean;
  deviceProfile?: DeviceProfile;
  fps?: number;
  /** The number of turns that the simulation still has to run. */
  pendingTurns?: number;
  hiddenTab?: boolean;
}

const settings = new UserSettings();

/** The quality at which the device can currently draw the match. */
export function renderQualityLevel({
  userAllowsAutoReduce = settings.reduceAnimatedEffectsDuringLag(),
  deviceProfile: device = deviceProfile(),
  fps,
  pendingTurns = 0,
  hiddenTab = isTabHidden(),
}: QualityFactors = {}): RenderQualityLevel {
  if (!userAllowsAutoReduce) return "normal";
  if (hiddenTab || pendingTurns > 8) return "minimal";
  const isSlow = fps !== undefined && fps < 30;
  return device === "reduced" || isSlow || pendingTurns > 3 ? "reduced" : "normal";
}

export function isRenderQualityReduced(factors?: QualityFactors): boolean {
  return renderQualityLevel(factors) !== "normal";
}

export function isMinimalQuality(level = renderQualityLevel()): boolean {
  return level === "minimal";
}

/** For details that don't move. Weak devices never draw them. */
export function prefersReducedStaticDetail(level = renderQualityLevel()): boolean {
  return level !== "normal" || deviceProfile() === "reduced";
}

interface Budget {
  animationIntervalMs: number;
  animationScale: { speedScale: number; amplitudeScale: number };
  coloredSprites: number;
  fxRefreshIntervalMs: number;
  layerTickIntervalMultiplier: number;
}

const reduced: Budget = {
  animationIntervalMs: 700,
  animationScale: { speedScale: 0.35, amplitudeScale: 0.55 },
  coloredSprites: 256,
  fxRefreshIntervalMs: 20,
  layerTickIntervalMultiplier: 3,
};

const budgets: Record<RenderQualityLevel, Budget> = {
  normal: {
    animationIntervalMs: 400,
    animationScale: { speedScale: 0.5, amplitudeScale: 0.7 },
    coloredSprites: 512,
    fxRefreshIntervalMs: 10,
    layerTickIntervalMultiplier: 1,
  },
  reduced,
  minimal: {
    animationIntervalMs: 1200,
    animationScale: { speedScale: 0.25, amplitudeScale: 0.4 },
    coloredSprites: 128,
    fxRefreshIntervalMs: 32,
    layerTickIntervalMultiplier: 6,
  },
};

/** Phones always use the reduced animation of palettes, even at normal quality. */
function animationBudget(level: RenderQualityLevel, isMobile: boolean): Budget {
  return level === "normal" && isMobile ? reduced : budgets[level];
}

export function animationIntervalMs(level = renderQualityLevel(), { isMobile = false } = {}) {
  return animationBudget(level, isMobile).animationIntervalMs;
}

export function animationScale(level = renderQualityLevel(), { isMobile = false } = {}) {
  return animationBudget(level, isMobile).animationScale;
}

export function coloredSpriteCacheSize(level = renderQualityLevel()): number {
  return budgets[level].coloredSprites;
}

export function fxRefreshIntervalMs(level = renderQualityLevel()): number {
  return budgets[level].fxRefreshIntervalMs;
}

export function layerTickIntervalMultiplier(level = renderQualityLevel()): number {
  return budgets[level].layerTickIntervalMultiplier;
}

export interface PaletteOwner {
  smallID: number;
  tilesOwned: number;
  hasAnimatedPalette: boolean;
}

/** The players whose territory currently has animated colours. */
export function animatedPaletteSmallIDs(
  players: readonly PaletteOwner[],
  {
    inSpawnPhase = false,
    qualityMode = "normal",
  }: { inSpawnPhase?: boolean; qualityMode?: RenderQualityLevel } = {},
): number[] {
  if (inSpawnPhase || qualityMode === "minimal") return [];
  return players
    .filter(({ hasAnimatedPalette, tilesOwned }) => hasAnimatedPalette && tilesOwned > 0)
    .map(({ smallID }) => smallID);
}

/** Colours that look the same have the same key. */
export function quantizedColorKey({ r, g, b }: { r: number; g: number; b: number }): string {
  // Called for every ship in every tick. A loop over an array would be several times slower.
  return `${Math.round(r / 8) * 8},${Math.round(g / 8) * 8},${Math.round(b / 8) * 8}`;
}
