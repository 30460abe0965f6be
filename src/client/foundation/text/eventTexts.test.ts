/*
 * Checks which of an event's two titles is shown, by running each record against a stubbed page
 * language. The stubbed texts stay empty, as the choice needs only the language.
 */
import { afterEach, expect, it } from "vitest";
import { stubPageTexts } from "../testing/stubPageTexts";
import { pickLocalizedTitle } from "./eventTexts";

let page: ReturnType<typeof stubPageTexts>;
afterEach(() => page.remove());

it.each([
  ["fa", { titleFa: " جام ", titleEn: "Cup" }, "جام"],
  ["fa", { titleFa: "?? \uFFFD 12", titleEn: "Cup" }, "Cup"],
  ["fa", { titleFa: "??" }, "??"],
  ["en", { titleFa: "جام", titleEn: " " }, "جام"],
  ["en", {}, ""],
])("picks a readable title in %s from %o", (language, record, title) => {
  page = stubPageTexts(language, {});
  expect(pickLocalizedTitle(record)).toBe(title);
});
