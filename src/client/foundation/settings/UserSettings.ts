import type { CosmeticsCatalog, PlayerPattern } from "../../../protocol/cosmetics/cosmetics";
import { findPlayerPattern } from "../../../protocol/cosmetics/patterns";
import { localStore } from "../storage";

export const SELECTED_PATTERN_KEY = "territoryPattern";

declare global {
  interface WindowEventMap {
    "user-settings-changed": CustomEvent<{ key: string; value: boolean | number }>;
  }
}

/**
 * The preferences of whoever plays on this device. It holds nothing itself, so
 * every component may have its own: all of them see the same store.
 */
export class UserSettings {
  get(key: string, fallback: boolean): boolean {
    const stored = localStore.get(key);
    return stored === "true" || (stored !== "false" && fallback);
  }

  set(key: string, value: boolean): void {
    localStore.set(key, String(value));
    this.emitChange(key, value);
  }

  getFloat(key: string, fallback: number): number {
    const stored = Number.parseFloat(localStore.get(key) ?? "");
    return Number.isNaN(stored) ? fallback : stored;
  }

  setFloat(key: string, value: number): void {
    localStore.set(key, String(value));
    this.emitChange(key, value);
  }

  /** Lets screens that show a setting follow it. */
  emitChange(key: string, value: boolean | number): void {
    try {
      globalThis.dispatchEvent(
        new CustomEvent("user-settings-changed", { detail: { key, value } }),
      );
    } catch {
      // The setting is stored; whoever cannot hear of it reads it later.
    }
  }

  emojis(): boolean {
    return this.get("settings.emojis", true);
  }
  toggleEmojis(): void {
    this.set("settings.emojis", !this.emojis());
  }

  performanceOverlay(): boolean {
    return this.get("settings.performanceOverlay", false);
  }
  togglePerformanceOverlay(): void {
    this.set("settings.performanceOverlay", !this.performanceOverlay());
  }

  reduceAnimatedEffectsDuringLag(): boolean {
    return this.get("settings.reduceAnimatedEffectsDuringLag", true);
  }
  toggleReduceAnimatedEffectsDuringLag(): void {
    this.set("settings.reduceAnimatedEffectsDuringLag", !this.reduceAnimatedEffectsDuringLag());
  }

  alertFrame(): boolean {
    return this.get("settings.alertFrame", true);
  }
  toggleAlertFrame(): void {
    this.set("settings.alertFrame", !this.alertFrame());
  }

  anonymousNames(): boolean {
    return this.get("settings.anonymousNames", false);
  }
  toggleRandomName(): void {
    this.set("settings.anonymousNames", !this.anonymousNames());
  }

  lobbyIdVisibility(): boolean {
    return this.get("settings.lobbyIdVisibility", true);
  }
  toggleLobbyIdVisibility(): void {
    this.set("settings.lobbyIdVisibility", !this.lobbyIdVisibility());
  }

  fxLayer(): boolean {
    return this.get("settings.specialEffects", true);
  }
  toggleFxLayer(): void {
    this.set("settings.specialEffects", !this.fxLayer());
  }

  structureSprites(): boolean {
    return this.get("settings.structureSprites", true);
  }
  toggleStructureSprites(): void {
    this.set("settings.structureSprites", !this.structureSprites());
  }

  darkMode(): boolean {
    return this.get("settings.darkMode", false);
  }
  toggleDarkMode(): void {
    this.set("settings.darkMode", !this.darkMode());
    document.documentElement.classList.toggle("dark", this.darkMode());
  }

  leftClickOpensMenu(): boolean {
    return this.get("settings.leftClickOpensMenu", false);
  }
  toggleLeftClickOpenMenu(): void {
    this.set("settings.leftClickOpensMenu", !this.leftClickOpensMenu());
  }

  territoryPatterns(): boolean {
    return this.get("settings.territoryPatterns", true);
  }
  toggleTerritoryPatterns(): void {
    this.set("settings.territoryPatterns", !this.territoryPatterns());
  }

  cursorCostLabel(): boolean {
    // Who chose before the setting was renamed keeps that choice.
    return this.get("settings.cursorCostLabel", this.get("settings.ghostPricePill", true));
  }
  toggleCursorCostLabel(): void {
    this.set("settings.cursorCostLabel", !this.cursorCostLabel());
  }

  /** In percentage points. */
  attackRatioIncrement(): number {
    const increment = Math.round(this.getFloat("settings.attackRatioIncrement", 10));
    return Number.isFinite(increment) && increment > 0 ? increment : 10;
  }

  backgroundMusicVolume(): number {
    return this.getFloat("settings.backgroundMusicVolume", 0);
  }
  setBackgroundMusicVolume(volume: number): void {
    this.setFloat("settings.backgroundMusicVolume", volume);
  }

  soundEffectsVolume(): number {
    return this.getFloat("settings.soundEffectsVolume", 1);
  }
  setSoundEffectsVolume(volume: number): void {
    this.setFloat("settings.soundEffectsVolume", volume);
  }

  /** What was chosen is for the catalogue to say. */
  hasChosenLook(): boolean {
    return Boolean(localStore.get(SELECTED_PATTERN_KEY) || this.getSelectedColor());
  }

  getSelectedPatternName(catalog: CosmeticsCatalog | null | undefined): PlayerPattern | undefined {
    const selection = localStore.get(SELECTED_PATTERN_KEY);
    if (!catalog || !selection) return undefined;
    const [name, paletteName] = selection.replace(/^pattern:/, "").split(":");
    return findPlayerPattern(catalog, name, paletteName);
  }
  setSelectedPatternName(selection: string | undefined): void {
    this.choose(SELECTED_PATTERN_KEY, selection);
  }

  getSelectedColor(): string | undefined {
    return localStore.get("settings.territoryColor") ?? undefined;
  }
  setSelectedColor(color: string | undefined): void {
    this.choose("settings.territoryColor", color);
  }

  getFlag(): string | undefined {
    const flag = localStore.get("flag");
    return flag === "xx" ? undefined : flag || undefined;
  }
  setFlag(flag: string | undefined): void {
    this.choose("flag", flag === "xx" ? undefined : flag);
  }

  private choose(key: string, value: string | undefined): void {
    if (value) localStore.set(key, value);
    else localStore.remove(key);
  }
}
