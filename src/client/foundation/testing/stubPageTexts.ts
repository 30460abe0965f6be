import { vi } from "vitest";

/** Just enough of a page for texts to be found. Undo it with `vi.unstubAllGlobals`. */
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
    /** The page lets go of the store, so that the next test finds its own. */
    remove() {
      store.isConnected = false;
      vi.unstubAllGlobals();
    },
  };
}
