/*
 * Renders a labelled number field and keeps it and `value` in step in both directions. Typed text
 * passes `typeAsciiDigits` first, then `handleInput` stores the number and announces it. The
 * update that follows ends in `updated`, which writes `value` back to the field only where that
 * does not disturb typing.
 */
import { html } from "lit";
import { customElement, property, query } from "lit/decorators.js";
import { SettingControl, stopEvent } from "./SettingControl";
import { typeAsciiDigits } from "./typeAsciiDigits";

@customElement("setting-number")
export class SettingNumber extends SettingControl {
  @property({ type: Number }) value = 0;
  @property({ type: Number }) min = 0;
  @property({ type: Number }) max = 100;
  @query("input") private readonly field!: HTMLInputElement;

  private readonly handleInput = (): void => {
    this.value = Number(this.field.value);
    this.announceChange({ value: this.value });
  };

  override updated(): void {
    // Turns NaN into 0 as well. NaN is unequal even to itself, so the comparison below would
    // otherwise succeed on every update.
    const value = this.value || 0;
    // An empty field counts as 0. Do not write "0" into it while the player is typing.
    if (Number(this.field.value) !== value || !this.matches(":focus-within")) {
      // While the field has the focus, a typed "05" stays, because it already counts as 5. The
      // first update after the focus has left writes "5".
      this.field.value = String(value);
    }
  }

  override render() {
    return html`
      <label class=${this.rowClass}>
        ${this.renderTexts()}
        <input
          class="setting-field w-[100px] text-center font-mono tabular-nums"
          type="number"
          aria-label=${this.label}
          aria-description=${this.description}
          min=${this.min}
          max=${this.max}
          @beforeinput=${typeAsciiDigits}
          @input=${this.handleInput}
          @change=${stopEvent}
        />
      </label>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "setting-number": SettingNumber;
  }
}
