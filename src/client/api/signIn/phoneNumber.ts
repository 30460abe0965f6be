import { toAsciiDigits } from "../../foundation/text/numberTexts";

/**
 * An Iranian mobile number in its international form, however it was typed, none for any
 * other. One that is copied from a Persian text may carry invisible marks.
 */
export function normalizePhoneNumber(text: string): string | null {
  const typed = toAsciiDigits(text).replace(/[\s()\p{Cf}-]/gu, "");
  const number = typed.replace(/^(\+98|0098|98|0|(?=9))/, "+98");
  return /^\+989\d{9}$/.test(number) ? number : null;
}
