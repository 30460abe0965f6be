/*
 * Checks durations and Tehran dates in several languages. Durations receive their language as an
 * argument and need no page, while the date also looks up the translated city name and so needs a
 * stubbed one.
 */
import { expect, it } from "vitest";
import { stubPageTexts } from "../testing/stubPageTexts";
import { formatDurationLong, formatDurationShort, formatTehranDateTime } from "./timeTexts";

it.each([
  [-3, "0s", "۰ ثانیه"],
  [45, "45s", "۴۵ ثانیه"],
  [120, "2min 0s", "۲ دقیقه"],
  [125, "2min 5s", "۲ دقیقه و ۵ ثانیه"],
])("formats %i seconds as minutes and seconds", (seconds, english, persian) => {
  expect(formatDurationShort(seconds, "en")).toBe(english);
  expect(formatDurationShort(seconds, "fa")).toBe(persian);
});

// 90,061 seconds are 86,400 + 3,600 + 60 + 1: a day, an hour, a minute, and a second that is
// dropped.
it.each([
  [0, "0s", "۰ ثانیه"],
  [59.9, "59s", "۵۹ ثانیه"],
  [3600, "1h 0m", "۱ ساعت"],
  [90_061, "1d 1h 1m", "۱ روز و ۱ ساعت و ۱ دقیقه"],
  [86_460, "1d 1m", "۱ روز و ۱ دقیقه"],
])("formats %d seconds with days, hours and minutes", (seconds, english, persian) => {
  expect(formatDurationLong(seconds, "en")).toBe(english);
  expect(formatDurationLong(seconds, "fa")).toBe(persian);
});

it.each([
  ["de", "1 T 1h 1 Min."],
  ["bn", "1 দিন 1 ঘঃ 1 মিঃ"],
  ["ja", "1 日 1 時間 1 分"],
  ["sh", "1 d 1 č 1 m"],
])("uses the units of the language %s, and Latin digits", (language, text) => {
  // `Intl` may put no-break spaces between number and unit, so they are made plain before
  // comparing.
  expect(formatDurationLong(90_061, language).replace(/\s/g, " ")).toBe(text);
});

it.each([
  ["en", "Tehran", "Sat, Mar 21, 2026 · 00:05 (Tehran)"],
  ["fa", "تهران", "شنبه ۱ فروردین ۱۴۰۵ · ۰۰:۰۵ (تهران)"],
  ["de", "Teheran", "Sa., 21. März 2026 · 00:05 (Teheran)"],
])("formats a date and time in Tehran in the language %s", (language, city, text) => {
  const page = stubPageTexts(language, { "events_board.tehran": city });
  // Tehran is 3:30 hours ahead, so 20:35 UTC is 00:05 on the next day.
  expect(formatTehranDateTime("2026-03-20T20:35:00Z")).toBe(text);
  expect(formatTehranDateTime("soon")).toBe("");
  page.remove();
});
