/*
 * Compares the translation tables with the English one, and the English one with the source code.
 * Texts are parsed as ICU messages to learn which parameters they use. The sources are searched in
 * two ways: a regular expression finds literals that look like keys, and a syntax tree yields the
 * calls that pass values to a text. Mismatches are mostly gathered in lists before the assertion,
 * so that one run can name several.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { IntlMessageFormat } from "intl-messageformat";
import { type ESTree, parseSync, Visitor } from "vite";
import { describe, expect, it } from "vitest";
import languages from "../../../public/lang/metadata.json";
import { quickChatPhrases } from "../../protocol/match/quickChat";
import { englishTranslations, flattenTranslations } from "./translationTables";

const root = join(import.meta.dirname, "../../..");
const english = flattenTranslations(englishTranslations);

const readTable = (code: string) =>
  JSON.parse(readFileSync(join(root, `public/lang/${code}.json`), "utf8"));

/**
 * The names are relative to `src`, also in nested folders. Tests are left out, so keys that occur
 * only in them aren't checked.
 */
const sources = readdirSync(join(root, "src"), { recursive: true, encoding: "utf8" })
  .filter((name) => name.endsWith(".ts") && !name.endsWith(".test.ts"))
  .map((name) => ({ name, code: readFileSync(join(root, "src", name), "utf8") }));

type Message = ReturnType<IntlMessageFormat["getAst"]>;

/** The type of elements with plain text. In all others, `value` is the name of a parameter. */
const plainText = 0;

/**
 * Lists the parameters of a message, including those inside the branches of a plural or a
 * selection. "{count, plural, one {{name} won} other {{name} lost}}" gives count, name, name, so
 * callers must expect repeated names.
 */
function parametersOf(message: Message): string[] {
  return message.flatMap((element) => {
    // The "#" in a plural has no `value`, and it stands for a parameter that is already listed.
    if (!("value" in element) || element.type === plainText) return [];
    const branches = "options" in element ? Object.values(element.options) : [];
    return [element.value, ...branches.flatMap((branch) => parametersOf(branch.value))];
  });
}

/** The page appends the time to these texts, so `{time}` must be at their end. */
const countdowns = ["events_board.ends_in", "events_board.starts_in"];

/**
 * Describes the first problem of a text, or returns undefined if there is none.
 */
function faultOf(key: string, text: string, language: string): string | undefined {
  try {
    const parameters = parametersOf(new IntlMessageFormat(text, language).getAst());
    const original = english.get(key);
    // A key that English lacks only has to be a valid message, since there is nothing to compare
    // it with.
    if (original === undefined) return;
    const known = parametersOf(new IntlMessageFormat(original, "en").getAst());
    // Only additional parameters count, because the code would pass no value for them. A
    // translation may leave one out.
    const unknown = parameters.find((name) => !known.includes(name));
    if (unknown) return `${key} asks for ${unknown}`;
    // "[P1]" is plain text to the message parser, so the comparison of parameters doesn't cover
    // it.
    if (original.includes("[P1]") !== text.includes("[P1]")) return `${key} and [P1]`;
    if (countdowns.includes(key) && !text.endsWith("{time}"))
      return `${key} has no {time} at its end`;
  } catch (error) {
    // A syntax error in a message ends up here and is reported with its key, instead of stopping
    // the check of the other texts.
    return `${key}: ${error}`;
  }
}

describe("the translation tables", () => {
  it.each(languages)("can be shown in $en", ({ code, native, en, svg }) => {
    const table = readTable(code);
    const faults = [...flattenTranslations(table)].map(([key, text]) => faultOf(key, text, code));
    expect(faults.filter(Boolean)).toEqual([]);
    // Each table describes its own language, and this must agree with its entry in the metadata.
    expect(table.lang).toEqual({ en, native, svg, lang_code: code });
  });

  // The table "tp" may have gaps, which the page fills with English texts.
  it.each(languages.filter(({ code }) => code !== "tp"))("have all texts in $en", ({ code }) => {
    const texts = flattenTranslations(readTable(code));
    expect([...english.keys()].filter((key) => !texts.has(key))).toEqual([]);
  });
});

it("has a text for every key in the code, also for those that no type checks", () => {
  const sections = Object.keys(englishTranslations).join("|");
  /** Leaves out beginnings of keys, which some types contain. They end in a dot or underscore. */
  const literal = new RegExp(`"((?:${sections})\\.[^"\\s]*[^"\\s._])"`, "g");
  /** Names of files and stored settings that look like keys. */
  const otherNames = /\.(bin|json|webp|v\d+)$/;
  // Only literals in double quotes are found. A key built from a template string isn't checked
  // here.
  const unknown = sources.flatMap(({ name, code }) =>
    Array.from(code.matchAll(literal), (match) => match[1]!)
      .filter((key) => !english.has(key) && !otherNames.test(key))
      .map((key) => `${key} in ${name}`),
  );
  expect(unknown).toEqual([]);
});

type Argument = ESTree.Argument | undefined;

/** The keys written in a call, such as the two of a condition. Empty if the key is computed. */
function writtenKeys(key: Argument): string[] {
  if (key?.type === "Literal") return [String(key.value)];
  if (key?.type !== "ConditionalExpression") return [];
  // Both branches may be conditions themselves, so a nested choice between three keys yields all
  // three.
  return [...writtenKeys(key.consequent), ...writtenKeys(key.alternate)];
}

/** Undefined if the call does not contain an object with all names of the values. */
function writtenValues(values: Argument): string[] | undefined {
  // A call without values is still compared, and passes only if its text needs none.
  if (!values) return [];
  if (values.type !== "ObjectExpression") return;
  // A spread or a quoted name becomes an empty string. The names are then not fully known, so the
  // whole call is skipped.
  const names = values.properties.map((property) =>
    property.type === "Property" && property.key.type === "Identifier" ? property.key.name : "",
  );
  return names.includes("") ? undefined : names;
}

/** The functions that take a text, with the positions of its key and its values. */
const textFunctions = new Map([
  ["translate", { key: 0, values: 1 }],
  ["displayMessage", { key: 0, values: 4 }],
  ["displayIncomingUnit", { key: 1, values: 4 }],
]);

it("gets exactly the values that the English text needs", () => {
  // Sorts the names and drops repeated ones, so that neither their order nor a parameter used
  // twice makes a difference.
  const list = (names: string[]) => [...new Set(names)].sort().join(", ") || "nothing";
  const needed: string[] = [];
  const given: string[] = [];
  for (const { name, code } of sources) {
    new Visitor({
      CallExpression({ callee, arguments: args }) {
        // For a method call, only the name of the method counts, whatever object it is called on.
        const called = callee.type === "MemberExpression" ? callee.property : callee;
        const positions = called.type === "Identifier" && textFunctions.get(called.name);
        const values = positions && writtenValues(args[positions.values]);
        if (!values) return;
        for (const text of writtenKeys(args[positions.key])) {
          // A text that is no key is parsed as a message itself, so plain words need no values.
          const message = new IntlMessageFormat(english.get(text) ?? text, "en").getAst();
          needed.push(`${text} in ${name}: ${list(parametersOf(message))}`);
          given.push(`${text} in ${name}: ${list(values)}`);
        }
      },
    }).visit(parseSync(name, code).program);
  }
  // If the search found no calls, two empty lists would be equal and the next check would prove
  // nothing.
  expect(given).not.toEqual([]);
  expect(given).toEqual(needed);
});

// A phrase without an English text is reported too, since undefined equals neither true nor false.
it("names a player in exactly the quick phrases that need one", () => {
  const wrong = Object.entries(quickChatPhrases).flatMap(([category, phrases]) =>
    phrases.filter(
      ({ key, requiresPlayer }) =>
        english.get(`chat.${category}.${key}`)?.includes("[P1]") !== requiresPlayer,
    ),
  );
  expect(wrong).toEqual([]);
});
