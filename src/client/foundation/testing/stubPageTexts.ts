import { vi } from "vitest";

/** Replaces the global document by one in which `translate` finds these texts. */
export function stubPageTexts(
  language: string,
  texts: Record<string, string>,
  english: Record<string, string> = {},
) {
  const store = {
    isConnected: true,
    currentLang: language,
    translations: new Map(Object.entries(texts)),
    defaultTranslations: new Map(Object.entries(english)),
  };
  vi.stubGlobal("document", {
    documentElement: { getAttribute: () => language },
    querySelector: () => store,
  });
  return {
    store,
    /** Also marks the store as removed from the page, or `translate` would continue to use it. */
    remove() {
      store.isConnected = false;
      vi.unstubAllGlobals();
    },
  };
}
