/*
 * Describes options that have a number as data, and renders each one as a `toggle-input-card`.
 * Whole numbers are read at every keystroke, decimal ones only when the field is left or
 * confirmed. In both cases the result goes to the `change` callback as a partial set of options.
 */
import { html } from "lit";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import type { MatchOptions } from "./matchOptions";
import {
  parseOptionalNumber,
  readDecimalInput,
  readIntegerInput,
  suppressKeys,
} from "./numberFields";
import "./ToggleInputCard";

/** The card of an option that has a number. */
export interface NumberCard {
  /**
   * Names the switch in `MatchOptions`. The number is stored under the same name with `Value`
   * added, so a new card needs both fields there.
   */
  field: "maxTimer" | "spawnImmunity" | "goldMultiplier" | "startingGold";
  labelKey: TextKey;
  placeholderKey: TextKey;
  inputId?: string;
  /**
   * Both limits are included. This one also decides whether an old number is kept when the option
   * is switched on.
   */
  min: number;
  max: number;
  step?: "any" | 1;
  defaultValue: number;
  refusedKeys: readonly string[];
  isWhole?: boolean;
  /** An invalid input does not change the option, which keeps its last valid number. */
  keepsLastValid?: boolean;
}

/**
 * The first number is a factor, the second is in millions, so its default of 5 means 5000000 gold.
 */
export const goldCards: readonly NumberCard[] = [
  {
    field: "goldMultiplier",
    labelKey: "single_modal.gold_multiplier",
    placeholderKey: "single_modal.gold_multiplier_placeholder",
    inputId: "gold-multiplier-value",
    min: 0.1,
    max: 1000,
    step: "any",
    defaultValue: 2,
    refusedKeys: ["+", "-", "e", "E"],
  },
  {
    field: "startingGold",
    labelKey: "single_modal.starting_gold",
    placeholderKey: "single_modal.starting_gold_placeholder",
    inputId: "starting-gold-value",
    min: 0.1,
    max: 1000,
    step: "any",
    defaultValue: 5,
    refusedKeys: ["+", "-", "e", "E"],
  },
];

export function renderNumberCard(
  card: NumberCard,
  options: MatchOptions,
  change: (changes: Partial<MatchOptions>) => void,
) {
  const { field, labelKey, min, max, isWhole, keepsLastValid } = card;
  const valueField = `${field}Value` as const;
  const readWhole = ({ target }: Event) => {
    const value = readIntegerInput(target as HTMLInputElement, min, max);
    // Undefined clears the stored number. With `keepsLastValid`, typing 0 where the minimum is 1
    // leaves a stored 15 in place, and `showStored` writes 15 back when the field is left.
    if (value !== undefined || !keepsLastValid) change({ [valueField]: value });
  };
  // Replace an invalid input by the number that the option still has.
  const showStored = ({ target }: Event) => {
    if (keepsLastValid) (target as HTMLInputElement).value = String(options[valueField] ?? "");
  };
  // Not read while typing, because "0" on the way to "0.5" is still below the minimum.
  const readDecimal = ({ target }: Event) => {
    const input = target as HTMLInputElement;
    const value = readDecimalInput(input, min, max);
    // Cleared by hand: if the stored number was already undefined, storing undefined again changes
    // no property, and the rejected text would stay visible.
    if (value === undefined) input.value = "";
    change({ [valueField]: value });
  };
  // Switching off passes no value, so the number is erased along with the switch, and switching on
  // again starts from `defaultValue`.
  return html`
    <toggle-input-card
      .labelKey=${labelKey}
      .checked=${options[field]}
      .inputId=${card.inputId}
      .inputMin=${min}
      .inputMax=${max}
      .inputStep=${card.step}
      .inputValue=${options[valueField]}
      .inputAriaLabel=${translate(labelKey)}
      .inputPlaceholder=${translate(card.placeholderKey)}
      .defaultInputValue=${card.defaultValue}
      .minValidOnEnable=${min}
      .onToggle=${(enabled: boolean, value: unknown) =>
        change({ [field]: enabled, [valueField]: parseOptionalNumber(value) })}
      .onInput=${isWhole ? readWhole : undefined}
      .onChange=${isWhole ? showStored : readDecimal}
      .onKeyDown=${(event: KeyboardEvent) => suppressKeys(event, card.refusedKeys)}
    ></toggle-input-card>
  `;
}
