/*
 * Reads and writes the player's preferences as texts in `localStore`. Switches pass through `isOn`
 * and `toggle`, which take the key, former key and default from `switches`, and numbers pass
 * through `getFloat` and `setFloat`. Both `set` and `setFloat` store the value before they send
 * the event, so a listener that reads the setting gets the new value. The pattern, the color and
 * the flag go through `storeChoice` instead, which sends no event.
 */
import type { CosmeticsCatalog, PlayerPattern } from "../../../protocol/cosmetics/cosmetics";
import { findPlayerPattern } from "../../../protocol/cosmetics/patterns";
import { localStore } from "../storage";
import { type Switch, switches } from "./switches";

export const SELECTED_PATTERN_KEY = "territoryPattern";

declare global {
  // Gives listeners on `window` the type of the event's detail.
  interface WindowEventMap {
    "user-settings-changed": CustomEvent<{ key: string; value: boolean | number }>;
  }
}

/**
 * The player's preferences on this device. An instance holds no values itself, so every component
 * can create its own: all instances use the same store.
 */
export class UserSettings {
  get(key: string, fallback: boolean): boolean {
    // A missing or unknown text gives the fallback: with a fallback of true, "FALSE" and null both
    // give true.
    const stored = localStore.get(key);
    return stored === "true" || (stored !== "false" && fallback);
  }

  set(key: string, value: boolean): void {
    localStore.set(key, String(value));
    this.emitChange(key, value);
    // Has to follow the write, because `showDarkMode` reads the value back from the store.
    if (key === switches.darkMode.key) this.showDarkMode();
  }

  getFloat(key: string, fallback: number): number {
    // A missing value becomes an empty text and so NaN. "Infinity" is accepted here, so a caller
    // that needs a finite number must check for it.
    const stored = Number.parseFloat(localStore.get(key) ?? "");
    return Number.isNaN(stored) ? fallback : stored;
  }

  setFloat(key: string, value: number): void {
    localStore.set(key, String(value));
    this.emitChange(key, value);
  }

  /** Screens that show the setting update themselves with this event. */
  emitChange(key: string, value: boolean | number): void {
    try {
      globalThis.dispatchEvent(
        new CustomEvent("user-settings-changed", { detail: { key, value } }),
      );
    } catch {
      // The setting is already stored, and is read from the store when a screen opens.
    }
  }

  isOn({ key, formerKey, default: fallback }: Switch): boolean {
    // The value under the former key serves as the fallback for the new key. With "false" under
    // the former key and nothing under the new one, the result is false even if the default is
    // true.
    return this.get(key, formerKey ? this.get(formerKey, fallback) : fallback);
  }
  toggle(setting: Switch): void {
    // Writes to the current key only, which from then on hides the value under the former key.
    this.set(setting.key, !this.isOn(setting));
  }

  /**
   * These fields are arrow functions, so they keep their `this` when they are passed on as
   * callbacks.
   */
  readonly emojis = () => this.isOn(switches.emojis);
  readonly performanceOverlay = () => this.isOn(switches.performanceOverlay);
  readonly reduceAnimatedEffectsDuringLag = () =>
    this.isOn(switches.reduceAnimatedEffectsDuringLag);
  readonly alertFrame = () => this.isOn(switches.alertFrame);
  readonly anonymousNames = () => this.isOn(switches.anonymousNames);
  readonly lobbyIdVisibility = () => this.isOn(switches.lobbyIdVisibility);
  readonly fxLayer = () => this.isOn(switches.fxLayer);
  readonly structureSprites = () => this.isOn(switches.structureSprites);
  readonly darkMode = () => this.isOn(switches.darkMode);
  readonly leftClickOpensMenu = () => this.isOn(switches.leftClickOpensMenu);
  readonly territoryPatterns = () => this.isOn(switches.territoryPatterns);
  readonly cursorCostLabel = () => this.isOn(switches.cursorCostLabel);

  readonly toggleEmojis = () => this.toggle(switches.emojis);
  readonly togglePerformanceOverlay = () => this.toggle(switches.performanceOverlay);
  readonly toggleReduceAnimatedEffectsDuringLag = () =>
    this.toggle(switches.reduceAnimatedEffectsDuringLag);
  readonly toggleAlertFrame = () => this.toggle(switches.alertFrame);
  readonly toggleRandomName = () => this.toggle(switches.anonymousNames);
  readonly toggleLobbyIdVisibility = () => this.toggle(switches.lobbyIdVisibility);
  readonly toggleFxLayer = () => this.toggle(switches.fxLayer);
  readonly toggleStructureSprites = () => this.toggle(switches.structureSprites);
  readonly toggleDarkMode = () => this.toggle(switches.darkMode);
  readonly toggleLeftClickOpenMenu = () => this.toggle(switches.leftClickOpensMenu);
  readonly toggleTerritoryPatterns = () => this.toggle(switches.territoryPatterns);
  readonly toggleCursorCostLabel = () => this.toggle(switches.cursorCostLabel);

  /** Sets the class by which the style sheets recognise dark mode. */
  showDarkMode(): void {
    // The second argument sets or removes the class outright, so repeated calls don't flip it.
    document.documentElement.classList.toggle("dark", this.darkMode());
  }

  /** In percentage points. */
  attackRatioIncrement(): number {
    // The check comes after rounding because a small value can become 0: "0.4" gives 10, while
    // "2.6" gives 3.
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

  /** Whether a pattern or color is stored. The catalogue may no longer contain the pattern. */
  hasChosenLook(): boolean {
    // An empty text counts as no choice, just as in `storeChoice`.
    return Boolean(localStore.get(SELECTED_PATTERN_KEY) || this.getSelectedColor());
  }

  getSelectedPatternName(catalog: CosmeticsCatalog | null | undefined): PlayerPattern | undefined {
    const selection = localStore.get(SELECTED_PATTERN_KEY);
    if (!catalog || !selection) return undefined;
    // The prefix is optional: "pattern:waves:dawn" and "waves:dawn" both give "waves" and "dawn".
    // For "waves" alone, `paletteName` is undefined.
    const [name, paletteName] = selection.replace(/^pattern:/, "").split(":");
    return findPlayerPattern(catalog, name, paletteName);
  }
  setSelectedPatternName(selection: string | undefined): void {
    this.storeChoice(SELECTED_PATTERN_KEY, selection);
  }

  getSelectedColor(): string | undefined {
    // The store returns null for a missing key, while callers get undefined.
    return localStore.get("settings.territoryColor") ?? undefined;
  }
  setSelectedColor(color: string | undefined): void {
    this.storeChoice("settings.territoryColor", color);
  }

  getFlag(): string | undefined {
    const flag = localStore.get("flag");
    // "xx" stands for no flag, and an empty text is treated in the same way.
    return flag === "xx" ? undefined : flag || undefined;
  }
  setFlag(flag: string | undefined): void {
    // Turning "xx" into undefined makes `storeChoice` remove the key.
    this.storeChoice("flag", flag === "xx" ? undefined : flag);
  }

  /**
   * Undefined and an empty text both remove the key, so no choice is stored as a missing key.
   */
  private storeChoice(key: string, value: string | undefined): void {
    if (value) localStore.set(key, value);
    else localStore.remove(key);
  }
}
