/*
 * Checks the flag catalogue together with the price and ownership rules that are built on its
 * codes.
 */
import { expect, test } from "vitest";
import { flagCatalog, flagPrice, isFlagValue, ownsFlag } from "./flagCatalog";

test("the catalogue has each flag once, and each price tier has flags", () => {
  // Codes are compared in lower case, because prices and entitlements ignore case as well.
  expect(new Set(flagCatalog.map(({ code }) => code.toLowerCase())).size).toBe(flagCatalog.length);
  const offered = flagCatalog.filter(({ restricted }) => !restricted);
  expect(new Set(offered.map(({ code }) => flagPrice(code)))).toEqual(
    new Set([0, 10_000, 100_000, 1_000_000, 10_000_000]),
  );
  expect([" IR ", "TR", "il", "!a-b"].map(flagPrice)).toEqual([10_000_000, 1_000_000, 100_000, 0]);
});

test("restricted and misspelt flags are not valid", () => {
  // Validity does depend on case: "de" passes and "DE" doesn't, although flagPrice would treat
  // them alike.
  const values = ["", "!a-b", "de", "Empire of Japan1", "Empire of Japan", "il", "DE", "nowhere"];
  expect(values.filter(isFlagValue)).toEqual(["", "!a-b", "de", "Empire of Japan1"]);
});

test.each([
  [[], " xx ", true],
  [[], "!a-b", true],
  [[], "us", false],
  [["FLAG:DE"], "de", true],
  [["flag:*"], "de", true],
  [["FLAG:*"], "de", false],
])("with the entitlements %j, ownsFlag of %j is %s", (flares, code, owned) => {
  // The wildcard must be written in lower case, while the entitlement to a single flag may have
  // any case.
  expect(ownsFlag(flares, code)).toBe(owned);
});
