/**
 * Numbers that a player types into an option card. Nothing usable is `undefined`,
 * which is not 0: the match then goes by its rules.
 */

/** As much of a field as is read here. */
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

/** The page scrolls under the mouse, and the number that was typed stays. */
export function letPageScroll({ currentTarget }: Event): void {
  (currentTarget as HTMLInputElement).blur();
}

/** Keeps characters out of a field that it would take for parts of a number. */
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
  // Writing back what is there would move the caret.
  if (text !== field.value) field.value = text;
  return within(Number.parseInt(text, 10), min, max);
}

export function readDecimalInput(field: NumberField, min: number, max: number): number | undefined {
  return within(Number.parseFloat(field.value), min, max);
}

function within(number: number, min: number, max: number): number | undefined {
  return number >= min && number <= max ? number : undefined;
}

/** Where a slider stands for a number that was typed. No match takes half a tribe. */
export function nearestStep(
  number: number,
  { min, max, step }: { min: number; max: number; step: number },
): number {
  if (Number.isNaN(number)) return min;
  return Math.min(max, Math.max(min, min + Math.round((number - min) / step) * step));
}
