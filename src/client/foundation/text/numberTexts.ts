import { currentLanguage } from "./translate";

/** Persian has digits of its own. */
export function localizeDigits(text: string, language: string): string {
  if (language !== "fa") return text;
  return text.replace(/[0-9]/g, (digit) => String.fromCharCode(0x06f0 + Number(digit)));
}

/** Persian and Arabic keyboards have digits of their own. */
export function toAsciiDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) =>
    String(digit.charCodeAt(0) & 0xf),
  );
}

/** In the digits of the player's language. */
export const localNumber = (value: number) => localizeDigits(String(value), currentLanguage());

/** The value counts millions. */
export function formatMillions(value: number, language: string): string {
  const digits = localizeDigits(String(value), language);
  return language === "fa" ? `${digits} میلیون` : `${digits}M`;
}

export function formatPercent(fraction: number): string {
  const percent = fraction * 100;
  return Number.isNaN(percent) ? "0%" : `${percent.toFixed(1)}%`;
}

/** Grouped as the device writes its numbers. */
export function formatCoins(amount: number): string {
  return Number.isFinite(amount) && amount >= 0 ? amount.toLocaleString() : "0";
}
