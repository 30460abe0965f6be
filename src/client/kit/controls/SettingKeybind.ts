import { html } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { keyCodeLabel } from "../../foundation/text/keyCodeLabel";
import { translate } from "../../foundation/text/translate";
import { SettingControl } from "./SettingControl";

/** The code of an action that has no key. */
const unbound = "Null";

@customElement("setting-keybind")
export class SettingKeybind extends SettingControl {
  @property({ reflect: true }) action = "";
  @property() defaultKey = "";
  /** A `KeyboardEvent.code`. Undefined for the default key, empty for no key. */
  @property() value?: string;
  /** The key to show instead of `value`. */
  @property() display = "";
  @state() private listening = false;

  private readonly startListening = (): void => {
    this.listening = true;
  };

  private readonly stopListening = (): void => {
    this.listening = false;
  };

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key === "Tab") return;
    if (!this.listening) {
      if (event.key !== "Enter" && event.key !== " ") return;
      event.preventDefault();
      // Ignore repeats of a key that was just bound and is still held down.
      if (!event.repeat) this.startListening();
      return;
    }
    event.preventDefault();
    // Ignore repeats of the key that started listening and is still held down.
    if (event.repeat) return;
    this.stopListening();
    if (event.key === "Escape") {
      // Escape must stop listening, but not close the page.
      event.stopPropagation();
      return;
    }
    const prevValue = this.value;
    this.value = event.code;
    this.announceChange({ action: this.action, value: event.code, key: event.key, prevValue });
  };

  private readonly reset = (): void => {
    this.value = this.defaultKey;
    this.announceChange({ action: this.action, value: this.defaultKey });
  };

  private readonly unbind = (): void => {
    this.value = unbound;
    this.announceChange({ action: this.action, value: unbound, key: "" });
  };

  /** Empty for an unbound action. */
  private get shownKey(): string {
    const code = this.display || (this.value ?? this.defaultKey);
    return code === "" || code === unbound ? "" : keyCodeLabel(code);
  }

  override render() {
    const canReset = this.value !== undefined && this.value !== this.defaultKey;
    const label = this.listening ? "..." : this.shownKey || translate("common.none");
    return html`
      <div class="${this.rowClass} wrapping">
        ${this.renderTexts()}
        <div class="flex flex-wrap items-center justify-end gap-2">
          <div
            class="setting-key ${this.shownKey && "ltr-number"} ${this.listening ? "listening" : ""}"
            role="button"
            tabindex="0"
            aria-label=${translate("user_setting.press_a_key")}
            aria-description="${this.label}: ${label}"
            aria-live="polite"
            @click=${this.startListening}
            @keydown=${this.handleKeyDown}
            @blur=${this.stopListening}
          >
            ${label}
          </div>
          <button
            type="button"
            class="setting-small-button"
            aria-description=${this.label}
            ?disabled=${!canReset}
            @click=${this.reset}
          >
            ${translate("user_setting.reset")}
          </button>
          <button
            type="button"
            class="setting-small-button"
            aria-description=${this.label}
            @click=${this.unbind}
          >
            ${translate("user_setting.unbind")}
          </button>
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "setting-keybind": SettingKeybind;
  }
}
