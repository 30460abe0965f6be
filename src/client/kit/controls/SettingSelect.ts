/*
 * Renders a labelled drop-down list from `options` and reports the player's choice. The DOM knows
 * option values only as strings, so `handleChange` looks the chosen string up in `options` to
 * announce the value in its original type.
 */
import { html } from "lit";
import { customElement, property } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { icon } from "../icons";
import { SettingControl } from "./SettingControl";

export interface SettingOption {
  value: string | number;
  label: string;
}

@customElement("setting-select")
export class SettingSelect extends SettingControl {
  @property({ attribute: false }) options: readonly SettingOption[] = [];
  @property() value: string | number = "";

  private readonly handleChange = (event: Event): void => {
    // The browser's own change event bubbles, so ancestors would otherwise receive it besides the
    // announced one.
    event.stopPropagation();
    const chosen = (event.target as HTMLSelectElement).value;
    // With an option value of 5, the chosen "5" finds that option and the number 5 is announced,
    // while `value` holds the string "5". Rendering compares both sides as strings, so either type
    // selects the option.
    const option = this.options.find(({ value }) => String(value) === chosen);
    this.value = chosen;
    this.announceChange({ value: option ? option.value : chosen });
  };

  /**
   * `live` compares with the selection in the DOM, not with the last rendered one, so setting
   * `value` back after a choice also moves the visible selection.
   */
  override render() {
    return html`
      <label class="${this.rowClass} stacked">
        ${this.renderTexts()}
        <span class="relative block">
          <select
            class="setting-field w-full appearance-none pe-10"
            aria-label=${this.label}
            aria-description=${this.description}
            @change=${this.handleChange}
          >
            ${this.options.map(
              ({ value, label }) => html`
                <option
                  value=${value}
                  .selected=${live(String(value) === String(this.value))}
                >
                  ${label}
                </option>
              `,
            )}
          </select>
          ${icon("chevronDown", "pointer-events-none absolute inset-y-0 end-3 my-auto size-5 text-white/60")}
        </span>
      </label>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "setting-select": SettingSelect;
  }
}
