/*
 * Checks how clan tags are found in names, put in upper case and cleaned.
 */
import { expect, test } from "vitest";
import { clanTagOf, rawClanTagOf, sanitizeClanTag } from "./clanTag";

test.each([
  ["[ab] Bob", "ab"],
  ["x [Q1] y [ZZ]", "Q1"],
  ["[[abc]", "abc"],
  ["[abcdef] Bob", null],
  ["[a] Bob", null],
  ["]ab[", null],
  ["[آب] Bob", null],
])("the tag of %s is %s", (name, tag) => {
  expect(rawClanTagOf(name)).toBe(tag);
  expect(clanTagOf(name)).toBe(tag?.toUpperCase() ?? null);
});

test("sanitizeClanTag removes invalid characters before it shortens the tag", () => {
  // Shortening first would keep only "[a-b " and give AB.
  expect(sanitizeClanTag("[a-b ü1]cdef")).toBe("AB1CD");
});
