/*
 * Renders a check box in the role of a switch, with an optional text for its state. A change is
 * copied from the check box to `checked` and then announced, and the next render writes `checked`
 * back through `live`, so the element's property decides what is shown.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { SettingControl } from "./SettingControl";

@customElement("setting-toggle")
export class SettingToggle extends SettingControl {
  /** Becomes the id of the check box. */
  @property() override id = "";
  @property({ type: Boolean }) checked = false;
  /** Describes the state beside the switch. */
  @property() stateText = "";

  private readonly handleChange = (event: Event): void => {
    // Keeps the browser's bubbling change event from reaching ancestors besides the announced one.
    event.stopPropagation();
    // Set before the announcement, so a listener that reads `checked` from the element already
    // gets the new state.
    this.checked = (event.target as HTMLInputElement).checked;
    this.announceChange({ checked: this.checked });
  };

  override render() {
    return html`
      <label class="${this.rowClass} cursor-pointer">
        ${this.renderTexts()}
        ${this.stateText && html`<span class="text-sm text-white/75">${this.stateText}</span>`}
        <span class="setting-switch">
          <input
            id=${this.id || nothing}
            type="checkbox"
            role="switch"
            aria-label=${this.label}
            aria-description=${this.description}
            .checked=${live(this.checked)}
            @change=${this.handleChange}
          />
        </span>
      </label>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "setting-toggle": SettingToggle;
  }
}
