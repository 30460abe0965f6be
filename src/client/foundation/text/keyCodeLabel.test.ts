import { expect, it } from "vitest";
import { keyCodeLabel } from "./keyCodeLabel";

it.each([
  ["Digit7", "7"],
  ["KeyQ", "Q"],
  [" ", "Space"],
  ["ArrowUp", "ArrowUp"],
  ["escape", "Escape"],
  ["", ""],
])("labels the key %j", (code, label) => {
  expect(keyCodeLabel(code)).toBe(label);
});
