import { localizeDigits } from "../../foundation/text/numberTexts";
import { currentLanguage } from "../../foundation/text/translate";

/** Prices are kept in rial, and everybody speaks of toman. */
export function bazaarTomanFromRial(rial: number): string {
  const toman = Math.max(0, Math.round(rial / 10));
  return inOwnDigits(toman.toLocaleString("en-US"));
}

/** 1500 coins are "1.5k". */
export function bazaarCompactCoins(coins: number): string {
  if (!Number.isFinite(coins) || coins < 0) return inOwnDigits("0");
  if (coins >= 1_000_000) return `${shorten(coins / 1_000_000)}M`;
  return coins >= 1000 ? `${shorten(coins / 1000)}k` : inOwnDigits(String(coins));
}

function shorten(value: number): string {
  return inOwnDigits(value.toFixed(1).replace(/\.0$/, ""));
}

export function inOwnDigits(text: string): string {
  return localizeDigits(text, currentLanguage());
}
