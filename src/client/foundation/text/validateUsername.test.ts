import { expect, it } from "vitest";
import { validateUsername } from "./validateUsername";

// No texts are loaded here, so `translate` returns the keys.
it.each([
  ["[QM] علی.2", undefined],
  [7, "username.not_string"],
  ["", "username.invalid_chars"],
  ["a!", "username.invalid_chars"],
  ["ab", "username.too_short"],
  ["a".repeat(28), "username.too_long"],
])("checks the name %j", (name, error) => {
  expect(validateUsername(name)).toEqual(error ? { isValid: false, error } : { isValid: true });
});
