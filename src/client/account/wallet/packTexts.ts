/*
 * Turns prices and coin counts into short texts, with digits in the current language, and writes
 * negative amounts as 0.
 */
import { localizeDigits } from "../../foundation/text/numberTexts";
import { currentLanguage } from "../../foundation/text/translate";

/** Players use toman, each worth ten rial. */
export function bazaarTomanFromRial(rial: number): string {
  const toman = Math.max(0, Math.round(rial / 10));
  return inLocalDigits(toman.toLocaleString("en-US"));
}

/** Shortens a number of coins: 1500 becomes "1.5k". */
export function bazaarCompactCoins(coins: number): string {
  if (!Number.isFinite(coins) || coins < 0) return inLocalDigits("0");
  if (coins >= 1_000_000) return `${shorten(coins / 1_000_000)}M`;
  return coins >= 1000 ? `${shorten(coins / 1000)}k` : inLocalDigits(String(coins));
}

function shorten(value: number): string {
  // One decimal is kept unless it is zero: 1.5 stays "1.5", while 2 becomes "2.0" and then "2".
  return inLocalDigits(value.toFixed(1).replace(/\.0$/, ""));
}

export function inLocalDigits(text: string): string {
  return localizeDigits(text, currentLanguage());
}
