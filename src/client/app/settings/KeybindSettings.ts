/*
 * Renders one row for each action and keeps the player's choices in a record that is loaded from
 * storage. A change event from a row is checked against the other actions first. It is then either
 * refused with a message, or merged into the record and saved at once. The record holds only saved
 * choices, and the rows get the default key separately.
 */
import { html, LitElement } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { buildCatalogue } from "../../foundation/buildCatalogue";
import { showMessage } from "../../foundation/page/showMessage";
import {
  DEFAULT_KEYBINDS,
  type KeybindAction,
  UNBOUND_KEY,
} from "../../foundation/settings/keybinds";
import { keyCodeLabel } from "../../foundation/text/keyCodeLabel";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import type { SettingKeybind } from "../../kit/controls/SettingKeybind";
import {
  isKeyTaken,
  readSavedKeybinds,
  type SavedKeybinds,
  savedCode,
  saveKeybinds,
} from "./savedKeybinds";
import "../../kit/controls/SettingKeybind";

interface KeybindChange {
  action: KeybindAction;
  value: string;
  /** The `KeyboardEvent.key` that the player pressed. Missing after a reset. */
  key?: string;
}

/** The keys of labels that have a description. One description has a shorter key than its label. */
type Label =
  (TextKeyPart<"user_setting."> & TextKeyPart<"user_setting.", "_desc">) | "coordinate_grid_label";

/** All actions with the keys of their labels, grouped by the headings of the page. */
const groups: readonly [
  heading: TextKeyPart<"user_setting.">,
  rows: readonly [KeybindAction, Label][],
][] = [
  [
    "view_options",
    [
      ["toggleView", "toggle_view"],
      ["coordinateGrid", "coordinate_grid_label"],
      ["pushToTalk", "push_to_talk"],
    ],
  ],
  [
    "build_controls",
    Object.values(buildCatalogue).map(({ action, text }) => [action, `build_${text}`]),
  ],
  [
    "menu_shortcuts",
    [
      ["modifierKey", "build_menu_modifier"],
      ["altKey", "emoji_menu_modifier"],
    ],
  ],
  [
    "attack_ratio_controls",
    [
      ["attackRatioDown", "attack_ratio_down"],
      ["attackRatioUp", "attack_ratio_up"],
    ],
  ],
  [
    "attack_keybinds",
    [
      ["boatAttack", "boat_attack"],
      ["groundAttack", "ground_attack"],
      ["swapDirection", "swap_direction"],
    ],
  ],
  [
    "zoom_controls",
    [
      ["zoomOut", "zoom_out"],
      ["zoomIn", "zoom_in"],
    ],
  ],
  [
    "camera_movement",
    [
      ["centerCamera", "center_camera"],
      ["moveUp", "move_up"],
      ["moveLeft", "move_left"],
      ["moveDown", "move_down"],
      ["moveRight", "move_right"],
    ],
  ],
];

/** Lets the player choose the keys for matches. A running match keeps its keys. */
@customElement("keybind-settings")
export class KeybindSettings extends LitElement {
  /** In percentage points. The descriptions of the keys for the attack ratio show it. */
  @property({ type: Number }) attackRatioIncrement = 10;
  /**
   * An action without an entry here still has its default key.
   */
  @state() private keybinds: SavedKeybinds = {};

  /**
   * Rendering into the element itself, without a shadow root, lets the page's style classes apply
   * to the rows.
   */
  override createRenderRoot(): this {
    return this;
  }

  /**
   * Loads on each attachment, so a newly created element shows the saved keys without a call from
   * outside.
   */
  override connectedCallback(): void {
    super.connectedCallback();
    this.loadKeybindsFromStorage();
  }

  /**
   * Also called from the settings page when it opens. If storage holds nothing valid, the record
   * in memory stays as it is.
   */
  loadKeybindsFromStorage(): void {
    this.keybinds = readSavedKeybinds() ?? this.keybinds;
  }

  private readonly handleKeybindChange = (event: CustomEvent<KeybindChange>): void => {
    const { action, value, key } = event.detail;
    // The check comes before any change to the record, so a refused key is neither kept nor
    // stored. A reset passes through here too, since another action may have taken the default key
    // in the meantime.
    if (isKeyTaken(this.keybinds, action, value)) {
      // After a reset there is no key, so the message falls back to the code in value.
      showMessage(renderConflictMessage(keyCodeLabel(key || value)), "red", 3000);
      // Reset the control, which already shows the new key.
      (event.target as SettingKeybind).value = savedCode(this.keybinds, action);
      return;
    }
    // Lit compares state by identity. Changing the old object in place would not trigger a render,
    // so a new one is assigned.
    this.keybinds = { ...this.keybinds, [action]: { value, key } };
    saveKeybinds(this.keybinds);
  };

  override render() {
    return groups.map(
      ([heading, rows]) => html`
        <h2 class="mt-4 mb-2 text-lg font-bold text-white first:mt-0">
          ${translate(`user_setting.${heading}`)}
        </h2>
        <div class="flex flex-col gap-2">${rows.map((row) => this.renderRow(...row))}</div>
      `,
    );
  }

  private renderRow(action: KeybindAction, textKey: Label) {
    // For example, toggle_view leads to toggle_view_desc, but coordinate_grid_label leads to
    // coordinate_grid_desc.
    const described = textKey === "coordinate_grid_label" ? "coordinate_grid" : textKey;
    // Undefined when nothing is saved for the action. That value goes to the control unchanged,
    // and only UNBOUND_KEY is replaced.
    const code = savedCode(this.keybinds, action);
    return html`
      <setting-keybind
        .action=${action}
        .label=${translate(`user_setting.${textKey}`)}
        .description=${translate(`user_setting.${described}_desc`, { amount: this.attackRatioIncrement })}
        .defaultKey=${DEFAULT_KEYBINDS[action]}
        .value=${code === UNBOUND_KEY ? "" : code}
        .display=${this.keybinds[action]?.key ?? ""}
        @change=${this.handleKeybindChange}
      ></setting-keybind>
    `;
  }
}

/** Splits the text around the key, so that the key can be highlighted. */
function renderConflictMessage(label: string) {
  // The line break stands in for the key while the text is translated, and then marks where to
  // split it. A translation such as "The key {key} is in use" gives "The key " and " is in use",
  // whatever the word order of the language.
  const gap = "\n";
  const [before, after = ""] = translate("user_setting.keybind_conflict_error", { key: gap }).split(
    gap,
  );
  return html`
    <span class="text-red-400">⚠</span>
    ${before}<kbd class="rounded border border-white/30 bg-black/40 px-1.5 font-mono font-bold">${label}</kbd>${after}
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "keybind-settings": KeybindSettings;
  }
}
