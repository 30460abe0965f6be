/*
 * Describes on/off settings as plain data, so that a list of switches can be built by walking
 * through one array. Each entry ties a check box to its texts, its storage key and the getter that
 * reads it. The settings object is passed in on each read, so the entries hold no state of their
 * own.
 */
import type { UserSettings } from "../../foundation/settings/UserSettings";

export interface DisplaySetting {
  /** Of the check box. */
  id: string;
  /** Its label and its description, in the texts of the settings. */
  textKey: string;
  /** Where it is stored. */
  key: string;
  /**
   * Gives the value of the setting before any inversion. Code that shows an entry has to apply
   * isInverted itself.
   */
  isOn(settings: UserSettings): boolean;
  /** The switch shows the opposite of what is stored. */
  isInverted?: boolean;
  /** What the console calls it. */
  logName?: string;
}

/** The switches of the settings page, from top to bottom. */
export const displaySettings: readonly DisplaySetting[] = [
  {
    id: "dark-mode-toggle",
    textKey: "dark_mode",
    key: "settings.darkMode",
    isOn: (settings) => settings.darkMode(),
    logName: "🌙 Dark Mode",
  },
  {
    id: "emoji-toggle",
    textKey: "emojis",
    key: "settings.emojis",
    isOn: (settings) => settings.emojis(),
    logName: "🤡 Emojis",
  },
  {
    id: "alert-frame-toggle",
    textKey: "alert_frame",
    key: "settings.alertFrame",
    isOn: (settings) => settings.alertFrame(),
    logName: "🚨 Alert frame",
  },
  {
    id: "special-effect-toggle",
    textKey: "special_effects",
    key: "settings.specialEffects",
    // The getter is called fxLayer, although the key and the texts speak of special effects.
    isOn: (settings) => settings.fxLayer(),
    logName: "💥 Special effects",
  },
  {
    id: "structure_sprites-toggle",
    textKey: "structure_sprites",
    key: "settings.structureSprites",
    isOn: (settings) => settings.structureSprites(),
    logName: "🏠 Structure sprites",
  },
  {
    id: "cursor_cost_label-toggle",
    textKey: "cursor_cost_label",
    key: "settings.cursorCostLabel",
    // The ids follow no single pattern: this one keeps the underscores of its text key, while
    // left-click-toggle replaces them with hyphens. They cannot be derived from textKey.
    isOn: (settings) => settings.cursorCostLabel(),
    logName: "💰 Cursor build cost",
  },
  {
    id: "left-click-toggle",
    textKey: "left_click",
    key: "settings.leftClickOpensMenu",
    isOn: (settings) => settings.leftClickOpensMenu(),
    logName: "🖱️ Left click opens menu",
  },
  {
    id: "anonymous-names-toggle",
    textKey: "anonymous_names",
    key: "settings.anonymousNames",
    isOn: (settings) => settings.anonymousNames(),
    logName: "🙈 Hidden names",
  },
  {
    id: "lobby-id-visibility-toggle",
    textKey: "lobby_id_visibility",
    key: "settings.lobbyIdVisibility",
    // With the inversion below, a setting that reads true shows as off, and one that reads false
    // shows as on. The log name fits the shown state, which is about hiding.
    isOn: (settings) => settings.lobbyIdVisibility(),
    isInverted: true,
    logName: "👁️ Hidden lobby IDs",
  },
  {
    id: "territory-patterns-toggle",
    textKey: "territory_patterns",
    key: "settings.territoryPatterns",
    isOn: (settings) => settings.territoryPatterns(),
    logName: "🏳️ Territory skins",
  },
  {
    id: "performance-overlay-toggle",
    textKey: "performance_overlay",
    key: "settings.performanceOverlay",
    // This entry and the next have no logName, so that field has to be treated as optional.
    isOn: (settings) => settings.performanceOverlay(),
  },
  {
    id: "reduce-animated-effects-toggle",
    textKey: "reduce_animated_effects",
    key: "settings.reduceAnimatedEffectsDuringLag",
    isOn: (settings) => settings.reduceAnimatedEffectsDuringLag(),
  },
];
