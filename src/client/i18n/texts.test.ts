import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { IntlMessageFormat } from "intl-messageformat";
import { describe, expect, it } from "vitest";
import languages from "../../../public/lang/metadata.json";
import { gameMaps, mapCategories, mapDirectory } from "../../protocol/maps";
import { quickChatKeys, quickChatPhrases } from "../../protocol/match/quickChat";
import { buildCatalogue } from "../foundation/buildCatalogue";
import { englishTranslations, flattenTranslations } from "./translationTables";

const root = join(import.meta.dirname, "../../..");
const english = flattenTranslations(englishTranslations);

const readTable = (code: string) =>
  JSON.parse(readFileSync(join(root, `public/lang/${code}.json`), "utf8"));

type Message = ReturnType<IntlMessageFormat["getAst"]>;

/** The type that the formatter gives to plain text; all other values are names. */
const plainText = 0;

function parametersOf(message: Message): string[] {
  return message.flatMap((element) => {
    if (!("value" in element) || element.type === plainText) return [];
    const branches = "options" in element ? Object.values(element.options) : [];
    return [element.value, ...branches.flatMap((branch) => parametersOf(branch.value))];
  });
}

/** The page puts the time behind these texts, not into them. */
const countdowns = ["events_board.ends_in", "events_board.starts_in"];

function faultOf(key: string, text: string, language: string): string | undefined {
  try {
    const parameters = parametersOf(new IntlMessageFormat(text, language).getAst());
    const original = english.get(key);
    if (original === undefined) return;
    const known = parametersOf(new IntlMessageFormat(original, "en").getAst());
    const unknown = parameters.find((name) => !known.includes(name));
    if (unknown) return `${key} asks for ${unknown}`;
    if (original.includes("[P1]") !== text.includes("[P1]")) return `${key} and [P1]`;
    if (countdowns.includes(key) && !text.endsWith("{time}"))
      return `${key} has no {time} at its end`;
  } catch (error) {
    return `${key}: ${error}`;
  }
}

describe("the translation tables", () => {
  it.each(languages)("can be shown in $en", ({ code, native, en, svg }) => {
    const table = readTable(code);
    const faults = [...flattenTranslations(table)].map(([key, text]) => faultOf(key, text, code));
    expect(faults.filter(Boolean)).toEqual([]);
    expect(table.lang).toEqual({ en, native, svg, lang_code: code });
  });

  it.each(languages.filter(({ code }) => code !== "tp"))("lack nothing in $en", ({ code }) => {
    const texts = flattenTranslations(readTable(code));
    expect([...english.keys()].filter((key) => !texts.has(key))).toEqual([]);
  });
});

describe("the keys that the code asks for", () => {
  const sections = Object.keys(englishTranslations).join("|");
  const sources = readdirSync(join(root, "src"), { recursive: true, encoding: "utf8" })
    .filter((name) => name.endsWith(".ts") && !name.endsWith(".test.ts"))
    .map((name) => [name, readFileSync(join(root, "src", name), "utf8")] as const);

  function search(pattern: RegExp, isKnown: (key: string) => boolean): string[] {
    return sources.flatMap(([name, source]) =>
      Array.from(source.matchAll(pattern), (match) => match[1]!)
        .filter((key) => !isKnown(key))
        .map((key) => `${key} in ${name}`),
    );
  }

  it("have a text where they are written out", () => {
    /** Files and stored settings whose names begin like a key. */
    const otherNames = /\.(bin|json|webp|v\d+)$/;
    const literal = new RegExp(`"((?:${sections})\\.[^"\\s]+)"`, "g");
    expect(search(literal, (key) => english.has(key) || otherNames.test(key))).toEqual([]);
    // Also where the whole section is missing.
    expect(search(/\btranslate\(\s*"([^"]+)"/g, (key) => english.has(key))).toEqual([]);
  });

  it("have texts where they are put together", () => {
    const keys = [...english.keys()];
    const template = new RegExp(`\`((?:${sections})\\.[^\`$\\s]*)\\$\\{`, "g");
    expect(search(template, (start) => keys.some((key) => key.startsWith(start)))).toEqual([]);
  });

  it("have a text for every map, heading, phrase and building", () => {
    const keys = [
      ...gameMaps.map((map) => `map.${mapDirectory(map)}`),
      ...Object.keys(mapCategories).map((category) => `map_categories.${category}`),
      ...Object.keys(quickChatPhrases).map((category) => `chat.cat.${category}`),
      ...quickChatKeys.map((key) => `chat.${key}`),
      ...Object.values(buildCatalogue).flatMap(({ text }) => [
        `unit_type.${text}`,
        `build_menu.desc.${text}`,
        `user_setting.build_${text}`,
        `user_setting.build_${text}_desc`,
      ]),
    ];
    expect(keys.filter((key) => !english.has(key))).toEqual([]);
  });

  it("name a player in exactly the phrases that need one", () => {
    const wrong = Object.entries(quickChatPhrases).flatMap(([category, phrases]) =>
      phrases.filter(
        ({ key, requiresPlayer }) =>
          english.get(`chat.${category}.${key}`)?.includes("[P1]") !== requiresPlayer,
      ),
    );
    expect(wrong).toEqual([]);
  });
});
