import { currentLanguage } from "./translate";

/** Replaces 0-9 by Persian digits if the language is Persian. */
export function localizeDigits(text: string, language: string): string {
  if (language !== "fa") return text;
  return text.replace(/[0-9]/g, (digit) => String.fromCharCode(0x06f0 + Number(digit)));
}

/** Replaces the digits of Persian and Arabic keyboards by 0-9. */
export function toAsciiDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) =>
    String(digit.charCodeAt(0) & 0xf),
  );
}

/** A number in the digits of the page's language. */
export const localNumber = (value: number) => localizeDigits(String(value), currentLanguage());

/** `value` is in millions: 2.5 becomes "2.5M". */
export function formatMillions(value: number, language: string): string {
  const digits = localizeDigits(String(value), language);
  return language === "fa" ? `${digits} میلیون` : `${digits}M`;
}

export function formatPercent(fraction: number): string {
  const percent = fraction * 100;
  return Number.isNaN(percent) ? "0%" : `${percent.toFixed(1)}%`;
}

/** The digits are grouped as in the device's language, for example "1,000,000". */
export function formatCoins(amount: number): string {
  return Number.isFinite(amount) && amount >= 0 ? amount.toLocaleString() : "0";
}
