/*
 * Checks how a text is found and formatted: first in the page's language, then in English, then as
 * the bare key. Some tests change the stubbed store while running, to switch the language. The
 * module keeps the store it found between tests, so removing the page must also mark that store as
 * disconnected, or the next test would read old texts.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { stubPageTexts } from "../testing/stubPageTexts";
import { currentLanguage, translate, translateIfKnown } from "./translate";

const english = {
  "main.title": "Duskward",
  "footer.duskward_credit": "See Duskward.net. Then play.",
  "main.download_app": "",
  "events_display.mirv_warheads_intercepted":
    "{count, plural, one {{count} warhead} other {{count} warheads}}",
};

let page: ReturnType<typeof stubPageTexts> | undefined;
afterEach(() => page?.remove());

describe("translate", () => {
  it("returns the key if there is no text", () => {
    expect(translate("main.title")).toBe("main.title");
    page = stubPageTexts("fa", {}, english);
    expect(translate("main.play", { count: 1 })).toBe("main.play");
    expect(translateIfKnown("main.unheard_of", { count: 1 })).toBeUndefined();
    expect(translateIfKnown("main.title")).toBe("Quellmark");
    expect(translate("main.download_app")).toBe("");
  });

  it("falls back to English, with English plurals and the game's English name", () => {
    page = stubPageTexts("fa", { "main.play": "Duskward!" }, english);
    expect(translate("main.play")).toBe("کوئلمارک!");
    expect(translate("main.title")).toBe("Quellmark");
    // The pattern removes ".net" with the name but keeps the full stop, which no small letters
    // follow.
    expect(translate("footer.duskward_credit")).toBe("See Quellmark. Then play.");
    expect(translate("events_display.mirv_warheads_intercepted", { count: 1 })).toBe("1 warhead");
    expect(translate("events_display.mirv_warheads_intercepted", { count: 3 })).toBe("3 warheads");
  });

  it("returns the unformatted text and logs a warning if a value is missing", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    page = stubPageTexts("en", english);
    // The brace sends the text to the formatter even without parameters, and the missing `count`
    // makes it throw.
    expect(translate("events_display.mirv_warheads_intercepted")).toBe(
      english["events_display.mirv_warheads_intercepted"],
    );
    expect(warn).toHaveBeenCalledWith("ICU format error", expect.any(Error));
    warn.mockRestore();
  });

  it("writes all numbers of a page in the same digits", () => {
    const text = "{count, plural, one {#} other {# of {count}}}";
    page = stubPageTexts("bn", { "main.play": text });
    // `#` passes through `Intl`, which would choose Bengali digits here if the locale did not ask
    // for Latin ones.
    expect(translate("main.play", { count: 12 })).toBe("12 of 12");
    page.store.currentLang = "fa";
    page.store.translations = new Map([["main.play", text]]);
    expect(translate("main.play", { count: 12 })).toBe("۱۲ of 12");
  });

  it("keeps a Hebrew sentence right to left if it begins with a Latin name", () => {
    page = stubPageTexts("he", { "main.play": "{name} ניצח!", "main.help": "{name}" });
    expect(translate("main.play", { name: "Alice" })).toBe("\u200FAlice ניצח!");
    expect(translate("main.play", { name: "דנה" })).toBe("דנה ניצח!");
    // The text itself has no Hebrew letter, so it isn't treated as a sentence and gets no mark.
    expect(translate("main.help", { name: "Alice" })).toBe("Alice");
  });

  it("follows a change of the language", () => {
    page = stubPageTexts("en", { "main.play": "{n} apples" });
    expect(translate("main.play", { n: 2 })).toBe("2 apples");
    // The store object stays the same; the changed language code is what clears the cached
    // formatters.
    page.store.currentLang = "de";
    page.store.translations = new Map([["main.play", "{n} Äpfel"]]);
    expect(translate("main.play", { n: 2 })).toBe("2 Äpfel");
    page.store.currentLang = "debug";
    expect(translate("main.play", { n: 3, m: "x" })).toBe("main.play::n=3,m=x");
    expect(translate("main.play")).toBe("main.play");
  });
});

// The cleanup after the previous test has disconnected the store, so neither page nor store names
// a language.
it("uses English if no language is chosen", () => {
  expect(currentLanguage()).toBe("en");
});
