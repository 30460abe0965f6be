/*
 * Builds the showcase section with the setting controls, each in a state worth seeing, such as
 * checked, easter or with a preset value. `settings` looks up the texts through `label` and `desc`
 * and hands the finished template to `sample`, which frames it. The imports without a binding only
 * run the modules of the controls.
 */
import { html } from "lit";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import "../../kit/controls/SettingKeybind";
import "../../kit/controls/SettingNumber";
import "../../kit/controls/SettingSelect";
import "../../kit/controls/SettingSlider";
import "../../kit/controls/SettingToggle";
import { translate } from "../../foundation/text/translate";
import { sample } from "./sample";

/**
 * Each number becomes an option with its text, for example 5 becomes `{ value: 5, label: "5%" }`.
 */
const steps = [1, 2, 5, 10, 20].map((value) => ({ value, label: `${value}%` }));

/**
 * `label("emojis")` looks up `user_setting.emojis_label`. The keybinds below call `translate`
 * directly for their titles, because keys such as `user_setting.move_up` have no `_label` at the
 * end.
 */
const label = (name: TextKeyPart<"user_setting.", "_label">) =>
  translate(`user_setting.${name}_label`);
const desc = (name: TextKeyPart<"user_setting.", "_desc">) =>
  translate(`user_setting.${name}_desc`);

/**
 * The texts are looked up during the call, so the function must run again after a change of
 * language.
 */
export function settings() {
  // Bindings with a leading dot set properties and so can pass arrays like `steps`, while plain
  // attributes such as `min="1"` arrive as strings.
  return sample(
    translate("user_setting.title"),
    html`
      <setting-toggle
        .id=${"emoji-toggle"}
        .label=${label("emojis")}
        .description=${desc("emojis")}
        checked
      ></setting-toggle>
      <setting-toggle
        .label=${label("reduce_animated_effects")}
        .description=${desc("reduce_animated_effects")}
      ></setting-toggle>
      <setting-slider
        .label=${label("attack_ratio")}
        .description=${desc("attack_ratio")}
        min="1"
        value="20"
      ></setting-slider>
      <setting-number
        .label=${label("easter_bug_count")}
        .description=${desc("easter_bug_count")}
        max="1000"
        value="100"
      ></setting-number>
      <setting-select
        .label=${label("attack_ratio_increment")}
        .description=${desc("attack_ratio_increment")}
        .options=${steps}
        value="10"
      ></setting-select>
      <setting-keybind
        action="moveUp"
        .label=${translate("user_setting.move_up")}
        .description=${desc("move_up")}
        defaultKey="KeyW"
      ></setting-keybind>
      <setting-keybind
        action="buildSamLauncher"
        .label=${translate("user_setting.build_sam_launcher")}
        .description=${desc("build_sam_launcher")}
        defaultKey="Digit7"
        value="Null"
      ></setting-keybind>
      <setting-slider
        .label=${label("easter_writing_speed")}
        .description=${desc("easter_writing_speed")}
        value="40"
        easter
      ></setting-slider>
      <setting-toggle
        .label=${label("dark_mode")}
        .description=${desc("dark_mode")}
        easter
      ></setting-toggle>
    `,
  );
}
