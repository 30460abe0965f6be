/**
 * Reads the numbers that players type into option cards. An invalid number gives `undefined`, not
 * 0, so that the match uses its default.
 */

/** The part of an input element that these functions use. */
export type NumberField = Pick<HTMLInputElement, "value">;

const decimalNumber = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

export function parseOptionalNumber(value: unknown): number | undefined {
  if (typeof value === "string") {
    const text = value.trim();
    return decimalNumber.test(text) ? finite(Number(text)) : undefined;
  }
  return typeof value === "number" ? finite(value) : undefined;
}

function finite(number: number): number | undefined {
  return Number.isFinite(number) ? number : undefined;
}

/** Lets the mouse wheel scroll the page, which would otherwise change the number. */
export function letPageScroll({ currentTarget }: Event): void {
  (currentTarget as HTMLInputElement).blur();
}

/** Blocks keys that a number field would accept, such as "e" and "-". */
export function suppressKeys(event: KeyboardEvent, keys: readonly string[]): void {
  if (keys.includes(event.key)) event.preventDefault();
}

export function readIntegerInput(
  field: NumberField,
  min: number,
  max: number,
  stripped = "eE+-",
): number | undefined {
  const text = [...field.value].filter((character) => !stripped.includes(character)).join("");
  // Writing the same text again would move the caret.
  if (text !== field.value) field.value = text;
  return within(Number.parseInt(text, 10), min, max);
}

export function readDecimalInput(field: NumberField, min: number, max: number): number | undefined {
  return within(Number.parseFloat(field.value), min, max);
}

function within(number: number, min: number, max: number): number | undefined {
  return number >= min && number <= max ? number : undefined;
}

/** Rounds a typed number to the steps and limits of its slider. */
export function nearestStep(
  number: number,
  { min, max, step }: { min: number; max: number; step: number },
): number {
  if (Number.isNaN(number)) return min;
  return Math.min(max, Math.max(min, min + Math.round((number - min) / step) * step));
}
