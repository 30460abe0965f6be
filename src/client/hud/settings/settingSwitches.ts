/*
 * Lists on/off settings as data, each with its translation keys and two functions that read and
 * reverse it. The entries hold no state: the settings object is passed in at each call, so the
 * list can be shared.
 */
import type { UserSettings } from "../../foundation/settings/UserSettings";

/** A setting that is on or off. */
export interface SettingSwitch {
  /** The ends of its translation keys. */
  readonly label: string;
  readonly description: string;
  /**
   * Has to be asked again after a flip, since an entry doesn't remember the answer.
   */
  isOn(settings: UserSettings): boolean;
  /**
   * Takes no target value, so a caller that wants a certain state must compare it with isOn first.
   */
  flip(settings: UserSettings): void;
  /** The map does not notice by itself. */
  readonly redrawsMap?: boolean;
}

/** In the order of the dialog. */
export const settingSwitches: readonly SettingSwitch[] = [
  {
    label: "emojis_label",
    description: "emojis_desc",
    isOn: (settings) => settings.emojis(),
    flip: (settings) => settings.toggleEmojis(),
  },
  {
    label: "dark_mode_label",
    description: "dark_mode_desc",
    // The one entry here with redrawsMap. Its flip only changes the setting, so the redraw is left
    // to the caller.
    isOn: (settings) => settings.darkMode(),
    flip: (settings) => settings.toggleDarkMode(),
    redrawsMap: true,
  },
  {
    label: "special_effects_label",
    description: "special_effects_desc",
    isOn: (settings) => settings.fxLayer(),
    flip: (settings) => settings.toggleFxLayer(),
  },
  {
    label: "alert_frame_label",
    description: "alert_frame_desc",
    isOn: (settings) => settings.alertFrame(),
    flip: (settings) => settings.toggleAlertFrame(),
  },
  {
    label: "structure_sprites_label",
    description: "structure_sprites_desc",
    isOn: (settings) => settings.structureSprites(),
    flip: (settings) => settings.toggleStructureSprites(),
  },
  {
    label: "cursor_cost_label_label",
    description: "cursor_cost_label_desc",
    isOn: (settings) => settings.cursorCostLabel(),
    flip: (settings) => settings.toggleCursorCostLabel(),
  },
  {
    label: "anonymous_names_label",
    description: "anonymous_names_desc",
    isOn: (settings) => settings.anonymousNames(),
    flip: (settings) => settings.toggleRandomName(),
  },
  {
    label: "left_click_menu",
    description: "left_click_desc",
    // This label key doesn't end in "_label" like the others, so label keys can't be derived from
    // the description keys.
    isOn: (settings) => settings.leftClickOpensMenu(),
    flip: (settings) => settings.toggleLeftClickOpenMenu(),
  },
  {
    label: "performance_overlay_label",
    description: "performance_overlay_desc",
    isOn: (settings) => settings.performanceOverlay(),
    flip: (settings) => settings.togglePerformanceOverlay(),
  },
];
