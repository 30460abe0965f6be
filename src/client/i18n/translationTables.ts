import english from "../../../public/lang/en.json";
import persian from "../../../public/lang/fa.json";

/** The texts of one language, in nested sections. */
export interface TranslationTable {
  readonly [key: string]: string | TranslationTable;
}

/** Texts by dotted key, such as `main.title` or `chat.cat.attack`. */
export type FlatTranslations = ReadonlyMap<string, string>;

/** Used for texts that another language lacks. */
export const englishTranslations: TranslationTable = english;

/** Part of the bundle, so that the default language never waits for a request. */
export const persianTranslations: TranslationTable = persian;

/** Takes any object, since most tables are fetched. Skips values that aren't texts or sections. */
export function flattenTranslations(table: object): FlatTranslations {
  const texts = new Map<string, string>();
  const collect = (group: object, prefix: string) => {
    for (const [name, value] of Object.entries(group) as [string, unknown][]) {
      const key = prefix + name;
      if (typeof value === "string") {
        texts.set(key, value);
      } else if (typeof value === "object" && value !== null && !Array.isArray(value)) {
        collect(value, `${key}.`);
      } else {
        console.warn("Unknown type", typeof value, value);
      }
    }
  };
  collect(table, "");
  return texts;
}
