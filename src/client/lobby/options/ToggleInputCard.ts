/*
 * Shows a switch that reveals a number field while it is on. The card changes neither its own
 * `checked` nor its value: clicks and typing go to the parent's callbacks, and new properties
 * bring the result back. When it is switched on, it proposes a starting number and then puts the
 * cursor into the field.
 */
import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, query } from "lit/decorators.js";
import { ifDefined } from "lit/directives/if-defined.js";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { typeAsciiDigits } from "../../kit/controls/typeAsciiDigits";
import { icon } from "../../kit/icons";
import { letPageScroll, parseOptionalNumber } from "./numberFields";

type NumberOrText = number | string;

/** An option with a number that is shown while the option is on. The parent stores both. */
@customElement("toggle-input-card")
export class ToggleInputCard extends LitElement {
  @property({ attribute: false }) labelKey!: TextKey;
  @property({ attribute: false }) checked = false;
  @property({ attribute: false }) inputId?: string;
  @property({ attribute: false }) inputType = "number";
  @property({ attribute: false }) inputMin?: NumberOrText;
  @property({ attribute: false }) inputMax?: NumberOrText;
  @property({ attribute: false }) inputStep?: NumberOrText;
  @property({ attribute: false }) inputValue?: NumberOrText;
  @property({ attribute: false }) inputAriaLabel?: string;
  @property({ attribute: false }) inputPlaceholder?: string;
  /** Proposed when the option is switched on without a usable value. */
  @property({ attribute: false }) defaultInputValue?: number;
  /** The smallest value that is kept when the option is switched on. */
  @property({ attribute: false }) minValidOnEnable?: number;
  /**
   * The value is passed only when switching on, and may be undefined even then.
   */
  @property({ attribute: false }) onToggle?: (enabled: boolean, value?: NumberOrText) => void;
  @property({ attribute: false }) onInput?: (event: Event) => void;
  @property({ attribute: false }) onChange?: (event: Event) => void;
  @property({ attribute: false }) onKeyDown?: (event: KeyboardEvent) => void;

  /**
   * Null while the card is off, because the input is rendered only when `checked` is true.
   */
  @query("input") private readonly field!: HTMLInputElement | null;

  override createRenderRoot(): this {
    return this;
  }

  /**
   * `changed` holds the old value. On the first render that is undefined, not false, so a card
   * that is already on when it appears does not take the focus. Lit calls this after rendering,
   * when the new field exists.
   */
  override updated(changed: PropertyValues<this>): void {
    if (!this.checked || changed.get("checked") !== false) return;
    this.field?.focus();
    this.field?.select();
  }

  /**
   * With a minimum of 0.1 and a default of 2, a stored 3 is proposed again, while 0.05, an empty
   * text or an unreadable one gives 2.
   */
  private get proposedValue(): NumberOrText | undefined {
    if (this.inputValue === undefined || this.inputValue === "") return this.defaultInputValue;
    // Without a minimum there is nothing to check, and the value goes back unparsed, possibly as
    // text.
    if (this.minValidOnEnable === undefined) return this.inputValue;
    const value = parseOptionalNumber(this.inputValue);
    const isValid = value !== undefined && value >= this.minValidOnEnable;
    return isValid ? value : this.defaultInputValue;
  }

  /**
   * Reports the state that the player wants, the opposite of the current one. The arrow function
   * keeps `this` bound to the card.
   */
  private readonly handleClick = (): void => {
    if (this.checked) this.onToggle?.(false);
    else this.onToggle?.(true, this.proposedValue);
  };

  override render() {
    return html`
      <div class="option-card ${this.checked ? "chosen" : ""}">
        <button
          type="button"
          class="option-toggle"
          aria-pressed=${this.checked}
          @click=${this.handleClick}
        >
          <span class="option-check">${this.checked ? icon("check", "size-3.5") : nothing}</span>
          <span class="option-label">${translate(this.labelKey)}</span>
        </button>
        ${this.checked ? this.renderField() : nothing}
      </div>
    `;
  }

  /**
   * `.value` sets the live property, since the attribute would no longer show once the player has
   * typed. Lit compares it with the value it rendered last, not with the typed text, so a handler
   * that rejects input has to reset the field itself. Undefined limits and labels leave their
   * attributes out.
   */
  private renderField() {
    return html`
      <input
        class="option-field"
        dir="ltr"
        type=${this.inputType}
        id=${ifDefined(this.inputId)}
        min=${ifDefined(this.inputMin)}
        max=${ifDefined(this.inputMax)}
        step=${ifDefined(this.inputStep)}
        aria-label=${ifDefined(this.inputAriaLabel)}
        placeholder=${ifDefined(this.inputPlaceholder)}
        .value=${String(this.inputValue ?? "")}
        @beforeinput=${typeAsciiDigits}
        @input=${(event: Event) => this.onInput?.(event)}
        @change=${(event: Event) => this.onChange?.(event)}
        @keydown=${(event: KeyboardEvent) => this.onKeyDown?.(event)}
        @wheel=${letPageScroll}
      />
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "toggle-input-card": ToggleInputCard;
  }
}
