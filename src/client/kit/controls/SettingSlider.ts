/*
 * Renders a percentage slider with its number beside it and announces each movement. A press
 * stores the current value before any input event changes it. If the browser then cancels the
 * pointer to scroll, the stored value is restored and announced, so listeners that followed the
 * movement are put back, too.
 */
import { html } from "lit";
import { customElement, property } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { SettingControl, stopEvent } from "./SettingControl";

/** A slider for a percentage. */
@customElement("setting-slider")
export class SettingSlider extends SettingControl {
  @property({ type: Number }) value = 0;
  @property({ type: Number }) min = 0;
  @property({ type: Number }) max = 100;
  private valueBeforeDrag = 0;

  private readonly handlePress = (): void => {
    // Must be stored on press, because `handleInput` overwrites `value` from the first movement
    // on.
    this.valueBeforeDrag = this.value;
  };

  /** The finger started on the slider but scrolls the page, so the old value returns. */
  private readonly handleScroll = (): void => {
    this.value = this.valueBeforeDrag;
    this.announceChange({ value: this.value });
  };

  private readonly handleInput = (event: Event): void => {
    this.value = (event.target as HTMLInputElement).valueAsNumber;
    this.announceChange({ value: this.value });
  };

  private get fill(): number {
    // With a `min` of 50, a `max` of 200 and a `value` of 80, the share is 30 / 150 = 0.2 and the
    // result is 20. An empty or reversed range gives 0 and avoids a division by zero.
    const range = this.max - this.min;
    const share = range > 0 ? (this.value - this.min) / range : 0;
    // A `value` beyond the range is clamped: 120 with a `max` of 100 still gives 100.
    return Math.min(1, Math.max(0, share)) * 100;
  }

  override render() {
    // `min` and `max` must precede the value, which the browser limits to that range.
    return html`
      <div class="${this.rowClass} stacked sm:flex-row sm:items-center">
        ${this.renderTexts()}
        <div class="setting-slider sm:w-64" dir="ltr">
          <input
            type="range"
            aria-label=${this.label}
            aria-description=${this.description}
            aria-valuetext="${this.value}%"
            style="--fill: ${this.fill}%"
            min=${this.min}
            max=${this.max}
            .value=${live(String(this.value))}
            @pointerdown=${this.handlePress}
            @pointercancel=${this.handleScroll}
            @input=${this.handleInput}
            @change=${stopEvent}
          />
          <output aria-live="off">${this.value}%</output>
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "setting-slider": SettingSlider;
  }
}
