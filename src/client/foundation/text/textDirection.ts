/** Blanks, joiners, digits and marks belong to no script. */
const neutral = /\s|\u200C|\u200D|[0-9\u0660-\u0669\u06F0-\u06F9.,\-_!?]/u;
const arabicScript = /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF]/u;

/** Whether all letters are of the Arabic script, and there are some. */
export function isRtlText(text: string): boolean {
  const letters = [...text].filter((character) => !neutral.test(character));
  return letters.length > 0 && letters.every((letter) => arabicScript.test(letter));
}

/** The writing direction of a name row. A row without a tag stays in the page's direction. */
export function textDirection(clanTag: string, name: string): "rtl" | "ltr" {
  return isRtlText(clanTag) && isRtlText(name) ? "rtl" : "ltr";
}

/** Keeps a number or an address whole inside of a sentence that runs the other way. */
export const leftToRight = (text: string) => `\u2066${text}\u2069`;
