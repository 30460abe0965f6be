import type { TextKeyPart } from "../text/textKeys";

/** A setting that is on or off. */
export interface Switch {
  /** The key of the value in `localStore`. */
  readonly key: string;
  /** The key before the setting was renamed. Its value counts until the player changes it. */
  readonly formerKey?: string;
  readonly default: boolean;
  /** The part that the text keys of the label and of the description share. */
  readonly text: TextKeyPart<"user_setting.", "_label"> & TextKeyPart<"user_setting.", "_desc">;
  /** A shorter label for the settings window during a match. */
  readonly labelInMatch?: TextKeyPart<"user_setting.">;
  /** The element id of the checkbox on the settings page. */
  readonly id: string;
  /** The checkbox is checked if the stored value is false. */
  readonly isInverted?: boolean;
  /** The setting's name in the console, which logs changes only if there is one. */
  readonly logName?: string;
}

/** The settings page shows all switches in this order. */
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
