import type { TextKeyPart } from "../text/textKeys";

/** A setting that is on or off. */
export interface Switch {
  /** Where it is stored. */
  readonly key: string;
  /** Who chose before the setting was renamed keeps that choice. */
  readonly formerKey?: string;
  readonly default: boolean;
  /** The name that its label and its description share in the texts of the settings. */
  readonly text: TextKeyPart<"user_setting.", "_label"> & TextKeyPart<"user_setting.", "_desc">;
  /** Beside the map there is less room. */
  readonly labelInMatch?: TextKeyPart<"user_setting.">;
  /** Of its check box on the settings page. */
  readonly id: string;
  /** Its text says the opposite of what is stored. */
  readonly isInverted?: boolean;
  /** What the console calls it. */
  readonly logName?: string;
}

/** In the order of the settings page, which shows them all. */
export const switches = {
  darkMode: {
    key: "settings.darkMode",
    default: false,
    text: "dark_mode",
    id: "dark-mode-toggle",
    logName: "🌙 Dark Mode",
  },
  emojis: {
    key: "settings.emojis",
    default: true,
    text: "emojis",
    id: "emoji-toggle",
    logName: "🤡 Emojis",
  },
  alertFrame: {
    key: "settings.alertFrame",
    default: true,
    text: "alert_frame",
    id: "alert-frame-toggle",
    logName: "🚨 Alert frame",
  },
  fxLayer: {
    key: "settings.specialEffects",
    default: true,
    text: "special_effects",
    id: "special-effect-toggle",
    logName: "💥 Special effects",
  },
  structureSprites: {
    key: "settings.structureSprites",
    default: true,
    text: "structure_sprites",
    id: "structure_sprites-toggle",
    logName: "🏠 Structure sprites",
  },
  cursorCostLabel: {
    key: "settings.cursorCostLabel",
    formerKey: "settings.ghostPricePill",
    default: true,
    text: "cursor_cost_label",
    id: "cursor_cost_label-toggle",
    logName: "💰 Cursor build cost",
  },
  leftClickOpensMenu: {
    key: "settings.leftClickOpensMenu",
    default: false,
    text: "left_click",
    labelInMatch: "left_click_menu",
    id: "left-click-toggle",
    logName: "🖱️ Left click opens menu",
  },
  anonymousNames: {
    key: "settings.anonymousNames",
    default: false,
    text: "anonymous_names",
    id: "anonymous-names-toggle",
    logName: "🙈 Hidden names",
  },
  lobbyIdVisibility: {
    key: "settings.lobbyIdVisibility",
    default: true,
    text: "lobby_id_visibility",
    id: "lobby-id-visibility-toggle",
    isInverted: true,
    logName: "👁️ Hidden lobby IDs",
  },
  territoryPatterns: {
    key: "settings.territoryPatterns",
    default: true,
    text: "territory_patterns",
    id: "territory-patterns-toggle",
    logName: "🏳️ Territory skins",
  },
  performanceOverlay: {
    key: "settings.performanceOverlay",
    default: false,
    text: "performance_overlay",
    id: "performance-overlay-toggle",
  },
  reduceAnimatedEffectsDuringLag: {
    key: "settings.reduceAnimatedEffectsDuringLag",
    default: true,
    text: "reduce_animated_effects",
    id: "reduce-animated-effects-toggle",
  },
} satisfies Record<string, Switch>;
