/*
 * Shows one number as a slider and as a button that turns into a text field when pressed. Both
 * ways of input change `value` at once, so slider, text and fill stay in step while the player
 * drags or types. The `value-changed` event follows only when the slider is released or the field
 * is closed. A drag that becomes a scroll restores the value from before the press and sends
 * nothing.
 */
import { html, LitElement, type PropertyValues } from "lit";
import { customElement, property, query, state } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { typeAsciiDigits } from "../../kit/controls/typeAsciiDigits";
import { letPageScroll, nearestStep } from "./numberFields";

/** A number that players can drag or type. Sends an event only for the final value. */
@customElement("fluent-slider")
export class FluentSlider extends LitElement {
  @property({ type: Number }) value = 0;
  @property({ type: Number }) min = 0;
  @property({ type: Number }) max = 400;
  @property({ type: Number }) step = 1;
  @property() labelKey: TextKey | "" = "";
  /** Shown instead of 0. */
  @property() disabledKey: TextKey | "" = "";
  @property({ type: Number }) defaultValue?: number;
  /** Shown behind the default value. */
  @property() defaultLabelKey: TextKey | "" = "";

  @state() private isEditing = false;
  /**
   * Set on each press. It is not reactive because nothing on the screen depends on it.
   */
  private valueBeforeDrag = 0;
  @query("input[type='number']") private readonly field!: HTMLInputElement | null;
  /**
   * `query` looks the element up on every access, which matters because button and field replace
   * each other.
   */
  @query("button") private readonly valueButton!: HTMLButtonElement | null;

  /**
   * Renders without a shadow root, so the page's own styles apply to the content.
   */
  override createRenderRoot(): this {
    return this;
  }

  override updated(changed: PropertyValues): void {
    // Typing also causes updates. Without this check, each digit would select the whole text
    // again, and the next digit would replace it.
    if (!changed.has("isEditing") || !this.isEditing) return;
    this.field?.focus();
    this.field?.select();
  }

  private announceValue(): void {
    this.dispatchEvent(
      new CustomEvent("value-changed", { detail: { value: this.value }, bubbles: true }),
    );
  }

  private readonly handlePress = (): void => {
    this.valueBeforeDrag = this.value;
  };

  /** The finger started on the slider but scrolls the page, so the old value returns. */
  private readonly handleScroll = (): void => {
    this.value = this.valueBeforeDrag;
  };

  private readonly handleDrag = ({ target }: Event): void => {
    this.value = (target as HTMLInputElement).valueAsNumber;
  };

  /**
   * The range input sends `change` once at the end of a drag, so this is the point where the value
   * is final.
   */
  private readonly handleRelease = (event: Event): void => {
    this.handleDrag(event);
    this.announceValue();
  };

  private readonly handleTyping = ({ target }: Event): void => {
    // The slider itself serves as the argument with the limits, so typed numbers follow the
    // current properties.
    this.value = nearestStep((target as HTMLInputElement).valueAsNumber, this);
  };

  /** May run twice, because removing the field makes it lose the focus. */
  private readonly finishEditing = (): void => {
    // Enter closes the field first, and the blur that follows finds `isEditing` false, so the
    // event is sent once.
    if (!this.isEditing) return;
    this.isEditing = false;
    this.announceValue();
  };

  private readonly handleKeyDown = async (event: KeyboardEvent): Promise<void> => {
    if (event.key !== "Enter") return;
    // Otherwise, the same press would reach the button and open the field again.
    event.preventDefault();
    this.finishEditing();
    // The button exists again only after the render, so the focus has to wait for it.
    await this.updateComplete;
    this.valueButton?.focus();
  };

  private get valueText(): string {
    // This comes first, so a default of 0 shows the disabled text and not the default label.
    if (this.value === 0 && this.disabledKey) return translate(this.disabledKey);
    // With a default of 12, the value 12 reads as "12 (label)" and 13 as plain "13".
    const labelKey = this.value === this.defaultValue && this.defaultLabelKey;
    const number = localNumber(this.value);
    return labelKey ? `${number} (${translate(labelKey)})` : number;
  }

  private get fill(): number {
    const range = this.max - this.min;
    // The value 100 between 0 and 400 fills 25 percent. The check avoids a division by zero when
    // both limits are equal.
    return range > 0 ? ((this.value - this.min) / range) * 100 : 0;
  }

  override render() {
    const label = this.labelKey ? translate(this.labelKey) : "";
    // Dragging moves the range input without Lit knowing. `live` therefore compares with the
    // element's actual value, so that a restored value really moves the slider back.
    return html`
      <div class="option-label">${label}</div>
      ${this.isEditing ? this.renderField(label) : this.renderValue()}
      <div class="setting-slider" dir="ltr">
        <input
          type="range"
          aria-label=${label}
          aria-valuetext=${this.valueText}
          style="--fill: ${this.fill}%"
          min=${this.min}
          max=${this.max}
          step=${this.step}
          .value=${live(String(this.value))}
          @pointerdown=${this.handlePress}
          @pointercancel=${this.handleScroll}
          @input=${this.handleDrag}
          @change=${this.handleRelease}
        />
      </div>
    `;
  }

  private renderValue() {
    return html`
      <button
        type="button"
        class="option-value ${this.value <= 0 ? "opacity-50" : ""}"
        @click=${() => {
          this.isEditing = true;
        }}
      >
        ${this.valueText}
      </button>
    `;
  }

  private renderField(label: string) {
    // `value` is an attribute here, so the typed text stays even if the slider rounds it.
    return html`
      <input
        type="number"
        class="option-value option-field"
        dir="ltr"
        aria-label=${label}
        min=${this.min}
        max=${this.max}
        value=${this.value}
        @beforeinput=${typeAsciiDigits}
        @input=${this.handleTyping}
        @keydown=${this.handleKeyDown}
        @blur=${this.finishEditing}
        @wheel=${letPageScroll}
      />
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "fluent-slider": FluentSlider;
  }
}
