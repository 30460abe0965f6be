import metadata from "../../../public/lang/metadata.json";

export interface LanguageInfo {
  readonly code: string;
  /** The name of the language in the language itself. */
  readonly native: string;
  readonly en: string;
  /** The file name of its flag. */
  readonly svg: string;
}

export const languageMetadata: readonly LanguageInfo[] = metadata;

/** Shows the keys of texts instead of the texts. */
export const debugLanguage: LanguageInfo = {
  code: "debug",
  native: "Debug",
  en: "Debug",
  svg: "xx",
};

export const defaultLanguage = "fa";

export function getClosestSupportedLang(code: string | null): string {
  if (!code) return defaultLanguage;
  if (code === debugLanguage.code) return code;
  const codes = languageMetadata.map((language) => language.code);
  if (codes.includes(code)) return code;
  // For "pt", this finds "pt-BR". Longer codes come first, since they name a country.
  const relatives = codes.filter((other) => other.startsWith(code.slice(0, 2)));
  return relatives.sort((a, b) => b.length - a.length)[0] ?? defaultLanguage;
}

/** Puts the languages that a player most likely wants first, then the others by English name. */
export function orderLanguages(
  current: string,
  detected: string,
  offersDebug: boolean,
): LanguageInfo[] {
  const likely = new Set([current, "en", detected]);
  const first = [...likely].flatMap((code) =>
    languageMetadata.filter((language) => language.code === code),
  );
  const others = languageMetadata
    .filter((language) => !likely.has(language.code))
    .sort((a, b) => a.en.localeCompare(b.en));
  return [...first, ...others, ...(offersDebug ? [debugLanguage] : [])];
}
