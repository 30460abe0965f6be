import { toAsciiDigits } from "../../foundation/text/numberTexts";

/**
 * Converts an Iranian mobile number to its international form. Returns null for any other text.
 * Removes invisible marks, which a number copied from a Persian text may contain.
 */
export function normalizePhoneNumber(text: string): string | null {
  const typed = toAsciiDigits(text).replace(/[\s()\p{Cf}-]/gu, "");
  const number = typed.replace(/^(\+98|0098|98|0|(?=9))/, "+98");
  return /^\+989\d{9}$/.test(number) ? number : null;
}
