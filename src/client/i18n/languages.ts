import metadata from "../../../public/lang/metadata.json";

export interface LanguageInfo {
  readonly code: string;
  /** The language's own name for itself. */
  readonly native: string;
  readonly en: string;
  /** The file name of its flag. */
  readonly svg: string;
}

export const languageMetadata: readonly LanguageInfo[] = metadata;

/** Shows keys in place of texts. */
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
  // "pt" is nobody's whole code; the longer ones name a country that speaks it.
  const relatives = codes.filter((other) => other.startsWith(code.slice(0, 2)));
  return relatives.sort((a, b) => b.length - a.length)[0] ?? defaultLanguage;
}

/** What a player may be looking for stands first, all others follow by their English names. */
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
