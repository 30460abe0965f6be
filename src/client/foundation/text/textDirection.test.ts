import { expect, it } from "vitest";
import { textDirection } from "./textDirection";

it.each([
  ["تیم", "علی ۱۲!", "rtl"],
  ["تیم", "علی Ali", "ltr"],
  ["QM", "علی", "ltr"],
  ["", "علی", "ltr"],
  ["۱۲۳", "علی", "ltr"],
])("writes the tag %j and the name %j from the right side", (tag, name, direction) => {
  expect(textDirection(tag, name)).toBe(direction);
});
