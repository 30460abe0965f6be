/*
 * Draws one toggle card with a number field for each entry of a table, and reports edits as
 * partial changes to the host's options. Each card works on a pair of options: the flag named by
 * its field, and the number under the same name with "Value" added. The options are only read
 * here; storing a change is up to the caller's callback.
 */
import { html } from "lit";
import { translate } from "../../foundation/text/translate";
import {
  parseOptionalNumber,
  readDecimalInput,
  readIntegerInput,
  suppressKeys,
} from "../options/numberFields";
import type { HostOptions } from "./hostOptions";
import "../options/ToggleInputCard";

interface NumberCard {
  field: "maxTimer" | "spawnImmunity" | "goldMultiplier" | "startingGold";
  labelKey: string;
  placeholderKey: string;
  inputId?: string;
  min: number;
  max: number;
  step?: "any" | 1;
  /**
   * Handed to the card as its default input value, apart from the value that is stored in the
   * options.
   */
  proposed: number;
  refusedKeys: readonly string[];
  /**
   * Whole numbers are stored while the player types, and the field is reset to the stored value on
   * change. Other numbers are read only on change, so a half-typed decimal is not judged.
   */
  isWhole?: boolean;
}

/**
 * The order here is the order on the page. The limits are in the unit that the player sees, such
 * as minutes for spawnImmunity, where 0 is allowed too.
 */
const numberCards: readonly NumberCard[] = [
  {
    field: "maxTimer",
    labelKey: "host_modal.max_timer",
    placeholderKey: "host_modal.mins_placeholder",
    min: 1,
    max: 120,
    proposed: 30,
    refusedKeys: ["-", "+", "e"],
    isWhole: true,
  },
  {
    field: "spawnImmunity",
    labelKey: "host_modal.player_immunity_duration",
    placeholderKey: "host_modal.mins_placeholder",
    min: 0,
    max: 120,
    step: 1,
    proposed: 5,
    refusedKeys: ["-", "+", "e", "E"],
    isWhole: true,
  },
  {
    field: "goldMultiplier",
    labelKey: "single_modal.gold_multiplier",
    placeholderKey: "single_modal.gold_multiplier_placeholder",
    inputId: "gold-multiplier-value",
    min: 0.1,
    max: 1000,
    step: "any",
    proposed: 2,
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
    proposed: 5,
    refusedKeys: ["-", "+", "e", "E"],
  },
];

/** The options that have a number. */
export function renderHostCards(
  options: HostOptions,
  change: (changes: Partial<HostOptions>) => void,
) {
  return numberCards.map((card) => {
    const { field, labelKey, min, max, refusedKeys } = card;
    // The constant type lets the compiler check the key: "maxTimer" gives "maxTimerValue", which
    // must exist in HostOptions.
    const valueField = `${field}Value` as const;
    // Input that gives no number changes nothing, so the last accepted value stays in the options
    // until showStored puts it back into the field.
    const readWhole = ({ target }: Event) => {
      const value = readIntegerInput(target as HTMLInputElement, min, max);
      if (value !== undefined) change({ [valueField]: value });
    };
    // What could not be taken must not look as if it were in force.
    const showStored = ({ target }: Event) => {
      (target as HTMLInputElement).value = String(options[valueField] ?? "");
    };
    // Unlike a whole number, a decimal that cannot be read is cleared from the field and from the
    // options, so the two still agree.
    const readDecimal = ({ target }: Event) => {
      const input = target as HTMLInputElement;
      const value = readDecimalInput(input, min, max);
      if (value === undefined) input.value = "";
      change({ [valueField]: value });
    };
    // The toggle reports the flag and the number in a single change, so the caller does not see
    // one without the other.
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
        .defaultInputValue=${card.proposed}
        .minValidOnEnable=${min}
        .onToggle=${(enabled: boolean, value: unknown) =>
          change({ [field]: enabled, [valueField]: parseOptionalNumber(value) })}
        .onInput=${card.isWhole ? readWhole : undefined}
        .onChange=${card.isWhole ? showStored : readDecimal}
        .onKeyDown=${(event: KeyboardEvent) => suppressKeys(event, refusedKeys)}
      ></toggle-input-card>
    `;
  });
}
