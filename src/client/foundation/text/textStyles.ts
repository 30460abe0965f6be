import { currentLanguage } from "./translate";

// Persian letters join, so they are never spaced out, and they know no capitals.

const isPersian = () => currentLanguage() === "fa";

/** The small label above a headline or a card. */
export function eyebrowTextClass(): string {
  return isPersian()
    ? "text-[11px] font-bold text-amber-200/80 normal-case tracking-normal"
    : "text-[10px] font-bold text-amber-200/80 uppercase tracking-[calc(var(--tracking-widest)*2)]";
}

/** The small words under a figure. */
export function captionTextClass(): string {
  return isPersian()
    ? "text-[10px] font-bold text-white/50 normal-case tracking-normal"
    : "text-[10px] font-bold text-white/50 uppercase tracking-wider";
}

export function headlineTextClass(): string {
  return isPersian()
    ? "text-lg sm:text-xl lg:text-2xl font-bold text-white normal-case leading-snug text-balance"
    : "text-lg sm:text-xl lg:text-2xl font-bold text-white uppercase leading-tight tracking-wide";
}

/** The page body stays left to right, so the start of a Persian text is at its end. */
export function startAlignClass(): string {
  return isPersian() ? "text-end" : "text-start";
}

export function caseTrackingClass(): string {
  return isPersian() ? "normal-case tracking-normal" : "uppercase tracking-wider";
}
