import { afterEach, describe, expect, it, vi } from "vitest";
import { stubPageTexts } from "../testing/stubPageTexts";
import { currentLanguage, translate } from "./translate";

const english = {
  "main.title": "Duskward",
  "main.site": "See Duskward.net. Then play.",
  "main.none": "",
  "chat.warheads": "{count, plural, one {{count} warhead} other {{count} warheads}}",
};

let page: ReturnType<typeof stubPageTexts> | undefined;
afterEach(() => page?.remove());

describe("translate", () => {
  it("gives the key back where it finds no text", () => {
    expect(translate("main.title")).toBe("main.title");
    page = stubPageTexts("fa", {}, english);
    expect(translate("main.unheard_of", { count: 1 })).toBe("main.unheard_of");
    expect(translate("main.none")).toBe("");
  });

  it("falls back to English, with its grammar and its name of the game", () => {
    page = stubPageTexts("fa", { "main.own": "Duskward!" }, english);
    expect(translate("main.own")).toBe("کوئلمارک!");
    expect(translate("main.title")).toBe("Quellmark");
    expect(translate("main.site")).toBe("See Quellmark. Then play.");
    expect(translate("chat.warheads", { count: 1 })).toBe("1 warhead");
    expect(translate("chat.warheads", { count: 3 })).toBe("3 warheads");
  });

  it("shows the bare message, with a warning, where a value is missing", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    page = stubPageTexts("en", english);
    expect(translate("chat.warheads")).toBe(english["chat.warheads"]);
    expect(warn).toHaveBeenCalledWith("ICU format error", expect.any(Error));
    warn.mockRestore();
  });

  it("writes all numbers of a page in the same digits", () => {
    const text = "{count, plural, one {#} other {# of {count}}}";
    page = stubPageTexts("bn", { "a.b": text });
    expect(translate("a.b", { count: 12 })).toBe("12 of 12");
    page.store.currentLang = "fa";
    page.store.translations = new Map([["a.b", text]]);
    expect(translate("a.b", { count: 12 })).toBe("۱۲ of 12");
  });

  it("keeps a Hebrew sentence in its direction, whoever it begins with", () => {
    page = stubPageTexts("he", { "a.b": "{name} ניצח!", "a.c": "{name}" });
    expect(translate("a.b", { name: "Alice" })).toBe("\u200FAlice ניצח!");
    expect(translate("a.b", { name: "דנה" })).toBe("דנה ניצח!");
    expect(translate("a.c", { name: "Alice" })).toBe("Alice");
  });

  it("follows a change of the language", () => {
    page = stubPageTexts("en", { "a.b": "{n} apples" });
    expect(translate("a.b", { n: 2 })).toBe("2 apples");
    page.store.currentLang = "de";
    page.store.translations = new Map([["a.b", "{n} Äpfel"]]);
    expect(translate("a.b", { n: 2 })).toBe("2 Äpfel");
    page.store.currentLang = "debug";
    expect(translate("a.b", { n: 3, m: "x" })).toBe("a.b::n=3,m=x");
    expect(translate("a.b")).toBe("a.b");
  });
});

it("assumes English where nobody has chosen a language", () => {
  expect(currentLanguage()).toBe("en");
});
