import { currentLanguage } from "./translate";

// Persian has no capitals, and letter spacing would tear its connected letters apart.

const isPersian = () => currentLanguage() === "fa";

/** The small label above a headline or a card. */
export function eyebrowTextClass(): string {
  return isPersian()
    ? "text-[11px] font-bold text-amber-200/80 normal-case tracking-normal"
    : "text-[10px] font-bold text-amber-200/80 uppercase tracking-[calc(var(--tracking-widest)*2)]";
}

/** The small text below a number. */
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

/** The page's layout is always left to right, so Persian text begins at the layout's end. */
export function startAlignClass(): string {
  return isPersian() ? "text-end" : "text-start";
}

export function caseTrackingClass(): string {
  return isPersian() ? "normal-case tracking-normal" : "uppercase tracking-wider";
}
