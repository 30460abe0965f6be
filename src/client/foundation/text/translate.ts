import { IntlMessageFormat } from "intl-messageformat";
import type { TextKey } from "./textKeys";

export type TextParams = Readonly<Record<string, string | number>>;

/** What texts need from the page's `lang-selector` element. */
export interface LanguageStore extends Element {
  /** A language code, or "debug" to see keys in place of texts. */
  currentLang: string;
  /** Texts by their dotted key; absent until they are loaded. */
  translations?: ReadonlyMap<string, string>;
  /** English, for what the current language lacks. */
  defaultTranslations?: ReadonlyMap<string, string>;
}

/** Stands for "no parameters", and is recognised by identity. */
export const EMPTY_PARAMS: TextParams = {};

/** What a browser lacks, or knows by another code, and the nearest that it has. */
const nearestLocales: Partial<Record<string, readonly string[]>> = {
  gl: ["gl", "es"],
  mk: ["mk", "bg"],
  sh: ["sr-Latn"],
};

const formatterCache = new Map<string, IntlMessageFormat>();
let lastLang = "";
let langSelector: LanguageStore | null = null;

export function findLangSelector(): LanguageStore | null {
  if (langSelector?.isConnected) return langSelector;
  langSelector =
    typeof document === "undefined" ? null : document.querySelector<LanguageStore>("lang-selector");
  return langSelector;
}

export function currentLanguage(): string {
  const pageLanguage =
    typeof document === "undefined" ? "" : document.documentElement.getAttribute("lang")?.trim();
  return pageLanguage || findLangSelector()?.currentLang || "en";
}

/** The page's language for `Intl`, which would fall back to the device's where it lacks it. */
export function formatLocales(language = currentLanguage()): string[] {
  const nearest = nearestLocales[language] ?? [language];
  // Most numbers are written without `Intl`. Those that it writes have to look like them.
  const digits = language === "fa" ? "arabext" : "latn";
  return [...nearest, "en"].map((locale) => `${locale}-u-nu-${digits}`);
}

/** The text of a key in the current language, else in English. A page without texts shows keys. */
export function translate(key: TextKey, params?: TextParams): string {
  return translateOrKeep(key, params);
}

/** For keys that come from outside, or are put together from it. Nothing where there is no text. */
export function translateIfKnown(key: string, params?: TextParams): string | undefined {
  const text = translateOrKeep(key, params);
  return text === key ? undefined : text;
}

/** For what comes from outside and is a key, or already the text. */
export function translateOrKeep(key: string, params: TextParams = EMPTY_PARAMS): string {
  const store = findLangSelector();
  if (!store) return key;
  const { currentLang, translations, defaultTranslations } = store;
  if (currentLang === "debug") return debugTranslation(key, params);

  if (currentLang !== lastLang) {
    formatterCache.clear();
    lastLang = currentLang;
  }
  // An empty text counts: it shows nothing, not its English original.
  const text = translations?.get(key);
  if (text !== undefined) return keepDirection(format(key, text, currentLang, params), text);
  const english = defaultTranslations?.get(key);
  return english === undefined ? key : format(key, english, "en", params);
}

/**
 * On Arabic and Hebrew pages a text runs as its first letter does. A sentence that begins with
 * a foreign name gets a mark in front, or its full stop would stand at the wrong end.
 */
function keepDirection(shown: string, original: string): string {
  const isSentence = /^(ar|he)$/.test(lastLang) && /[\u0590-\u06FF]/.test(original);
  return isSentence && /^\P{L}*\p{Script=Latin}/u.test(shown) ? `\u200F${shown}` : shown;
}

function format(key: string, text: string, language: string, params: TextParams): string {
  if (params === EMPTY_PARAMS && !text.includes("{")) return applyProductName(text, language);
  try {
    const cacheKey = `${key}:${language}:${text}`;
    let formatter = formatterCache.get(cacheKey);
    if (!formatter) {
      const locales = formatLocales(language);
      formatter = new IntlMessageFormat(text, locales, undefined, { ignoreTag: true });
      formatterCache.set(cacheKey, formatter);
    }
    return applyProductName(String(formatter.format(params)), language);
  } catch (error) {
    console.warn("ICU format error", error);
    return applyProductName(text, language);
  }
}

export function debugTranslation(key: string, params: TextParams): string {
  const pairs = Object.entries(params).map(([name, value]) => `${name}=${value}`);
  return pairs.length === 0 ? key : `${key}::${pairs.join(",")}`;
}

/** Texts may still name the game's forerunner, or its site. */
export function applyProductName(text: string, language: string): string {
  return text.replace(/Duskward(?:\.[a-z]{2,})?/g, language === "fa" ? "کوئلمارک" : "Quellmark");
}
