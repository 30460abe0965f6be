/*
 * Checks key labels without page texts, so the space key yields its text key.
 */
import { expect, it } from "vitest";
import { keyCodeLabel } from "./keyCodeLabel";

it.each([
  ["Digit7", "7"],
  ["KeyQ", "Q"],
  [" ", "user_setting.space_key"],
  ["ArrowUp", "ArrowUp"],
  ["escape", "Escape"],
  ["", ""],
])("labels the key %j", (code, label) => {
  expect(keyCodeLabel(code)).toBe(label);
});
