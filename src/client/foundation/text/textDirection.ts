/** Spaces, joiners, digits and punctuation, which don't affect the direction. */
const neutral = /\s|\u200C|\u200D|[0-9\u0660-\u0669\u06F0-\u06F9.,\-_!?]/u;
const arabicScript = /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF]/u;

/** Whether the text contains letters and all of them are Arabic. Persian uses the same script. */
export function isRtlText(text: string): boolean {
  const letters = [...text].filter((character) => !neutral.test(character));
  return letters.length > 0 && letters.every((letter) => arabicScript.test(letter));
}

/** The direction of a clan tag and a name in one row. "ltr", like the page, if the tag is empty. */
export function textDirection(clanTag: string, name: string): "rtl" | "ltr" {
  return isRtlText(clanTag) && isRtlText(name) ? "rtl" : "ltr";
}

/** Keeps the parts of a number or URL in order inside a right-to-left sentence. */
export const leftToRight = (text: string) => `\u2066${text}\u2069`;
