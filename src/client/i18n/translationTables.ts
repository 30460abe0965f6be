import english from "../../../public/lang/en.json";
import persian from "../../../public/lang/fa.json";

/** The texts of one language, in sections that may hold groups. */
export interface TranslationTable {
  readonly [key: string]: string | TranslationTable;
}

/** Texts by dotted key, such as `main.title` or `chat.cat.attack`. */
export type FlatTranslations = ReadonlyMap<string, string>;

/** What every language falls back to. */
export const englishTranslations: TranslationTable = english;

/** Built in as well, so that the default language never waits for a request. */
export const persianTranslations: TranslationTable = persian;

/** Takes any object, since most tables are fetched. What is no text is left out. */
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
