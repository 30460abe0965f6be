import { IntlMessageFormat } from "intl-messageformat";
import type { TextKey } from "./textKeys";

export type TextParams = Readonly<Record<string, string | number>>;

/** The part of the page's `lang-selector` element that provides the texts. */
export interface LanguageStore extends Element {
  /** A language code, or "debug" to see keys in place of texts. */
  currentLang: string;
  /** Texts by their dotted key. Undefined until they are loaded. */
  translations?: ReadonlyMap<string, string>;
  /** English texts, for keys that the current language lacks. */
  defaultTranslations?: ReadonlyMap<string, string>;
}

/** Means "no parameters". Compared by identity, so another empty object is not the same. */
export const EMPTY_PARAMS: TextParams = {};

/** Similar locales for languages that browsers lack, or know by another code. */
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

/** Locales for `Intl`. Without "en" at the end, it might fall back to the device's language. */
export function formatLocales(language = currentLanguage()): string[] {
  const nearest = nearestLocales[language] ?? [language];
  // Numbers from `Intl` must have the same digits as all others, which are written without it.
  const digits = language === "fa" ? "arabext" : "latn";
  return [...nearest, "en"].map((locale) => `${locale}-u-nu-${digits}`);
}

/** Returns the text in the current language, or else in English, or else the key itself. */
export function translate(key: TextKey, params?: TextParams): string {
  return translateOrKeep(key, params);
}

/** For keys that may not exist, because they contain data from outside. */
export function translateIfKnown(key: string, params?: TextParams): string | undefined {
  const text = translateOrKeep(key, params);
  return text === key ? undefined : text;
}

/** For data from outside that is either a key or already the text to show. */
export function translateOrKeep(key: string, params: TextParams = EMPTY_PARAMS): string {
  const store = findLangSelector();
  if (!store) return key;
  const { currentLang, translations, defaultTranslations } = store;
  if (currentLang === "debug") return debugTranslation(key, params);

  if (currentLang !== lastLang) {
    formatterCache.clear();
    lastLang = currentLang;
  }
  // An empty translation is valid, and is not replaced by the English text.
  const text = translations?.get(key);
  if (text !== undefined) return keepDirection(format(key, text, currentLang, params), text);
  const english = defaultTranslations?.get(key);
  return english === undefined ? key : format(key, english, "en", params);
}

/**
 * Browsers take the direction of a text from its first letter. An Arabic or Hebrew sentence that
 * begins with a Latin name needs a mark in front, or its full stop would be at the wrong end.
 */
function keepDirection(formatted: string, text: string): string {
  const isSentence = /^(ar|he)$/.test(lastLang) && /[\u0590-\u06FF]/.test(text);
  return isSentence && /^\P{L}*\p{Script=Latin}/u.test(formatted)
    ? `\u200F${formatted}`
    : formatted;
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

/** Some texts still contain the name or the website of the game's predecessor. */
export function applyProductName(text: string, language: string): string {
  return text.replace(/Duskward(?:\.[a-z]{2,})?/g, language === "fa" ? "کوئلمارک" : "Quellmark");
}
