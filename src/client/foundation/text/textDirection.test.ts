/*
 * Checks that tag and name both need Arabic letters, and no others, for a right-to-left row.
 */
import { expect, it } from "vitest";
import { textDirection } from "./textDirection";

it.each([
  ["تیم", "علی ۱۲!", "rtl"],
  ["تیم", "علی Ali", "ltr"],
  ["QM", "علی", "ltr"],
  ["", "علی", "ltr"],
  ["۱۲۳", "علی", "ltr"],
])("finds the direction of the tag %j with the name %j", (tag, name, direction) => {
  expect(textDirection(tag, name)).toBe(direction);
});
