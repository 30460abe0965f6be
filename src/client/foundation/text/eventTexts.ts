import type { TextKey } from "./textKeys";
import { currentLanguage } from "./translate";

/** Announcements and events contain their titles in Persian and English. */
export function pickLocalizedTitle(record: {
  titleFa?: string | null;
  titleEn?: string | null;
}): string {
  const persian = record.titleFa?.trim() ?? "";
  const english = record.titleEn?.trim() ?? "";
  if (currentLanguage() === "fa" && !isUnusableTitle(persian)) return persian;
  return english || persian;
}

/** For the `lang` attribute. Without it, a Turkish page turns "i" into "İ" in English capitals. */
export function titleLanguage(title: string): "fa" | "en" {
  return /\p{Script=Arabic}/u.test(title) ? "fa" : "en";
}

/** A title without letters is unusable: a wrong encoding has turned them into question marks. */
export function isUnusableTitle(text: string): boolean {
  return !/\p{L}/u.test(text);
}

export function eventsTierHintKey(tier: string): TextKey {
  return tier === "public_10" ? "events_board.hero_tier_public_10" : "events_board.tier_hint";
}
