/*
 * Checks how a name is split into tag and rest, which errors it gets as a match name and as an
 * account name, and how an account name is cut down for matches. The last test loads guestName
 * with fake inputs to see which text reaches which input.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { findDisplayNameError, findMatchNameError, splitName, toMatchName } from "./playerName";

// A tag has two to five characters. With one or six, the brackets stay in the name.
test.each([
  ["[ab] Player", "AB", "Player"],
  ["Play[Q1]er", "Q1", "Player"],
  ["[A] Player", "", "[A] Player"],
  ["[ABCDEF] Player", "", "[ABCDEF] Player"],
])("%j has the tag %j and the name %j", (text, clanTag, baseName) => {
  expect(splitName(text)).toEqual({ clanTag, baseName });
});

/**
 * Fits into a match name of 27 code units alone, but "[ABCDE] " adds 8, which makes 33.
 */
const long = "x".repeat(25);
// The row with "A" and an empty name shows that a missing name is reported before a short tag.
test.each([
  ["", "ab", "username.too_short", "account_modal.display_name_too_short"],
  ["A", "Player", "username.tag_too_short", "username.tag_too_short"],
  ["A", "", "username.too_short", "username.too_short"],
  ["AB", "x", "username.too_short", ""],
  ["ABCDE", long, "username.too_long", ""],
  ["", "Foxy 🦊", "username.invalid_chars", ""],
  ["", "می\u200cروم", "username.invalid_chars", ""],
  ["", "genocide", "", "account_modal.display_name_profane"],
  ["AB", "Player", "", ""],
])("the errors for the tag %j with the name %j", (clanTag, baseName, inMatch, inAccount) => {
  expect(findMatchNameError({ clanTag, baseName })).toBe(inMatch);
  expect(findDisplayNameError({ clanTag, baseName })).toBe(inAccount);
});

// In the row with "[ab]", the text has exactly 27 code units, but joining adds a space and makes
// 28. The second attempt, without brackets, has 25 and passes.
test.each([
  ["[AB] Player", "[AB] Player"],
  ["Foxy-Lady! 🦊", "FoxyLady"],
  ["می\u200cروم", "میروم"],
  [`${"x".repeat(26)}𝒳`, "x".repeat(26)],
  [`${"-".repeat(10)}${"x".repeat(30)}`, "x".repeat(27)],
  ["[AB] x", "AB x"],
  [`[ab]${"x".repeat(23)}`, `ab${"x".repeat(23)}`],
  ["!!a!!", null],
])("the account name %j becomes %j in a match", (name, shown) => {
  expect(toMatchName(name)).toBe(shown);
});

beforeEach(() => {
  vi.stubGlobal("localStorage", undefined);
  return () => vi.unstubAllGlobals();
});

test("both inputs show the account's name, and only the one for matches shortens it", async () => {
  const inputs = {
    "account-username-input": { applyStoredUsername: vi.fn() },
    "guest-username-input": { applyStoredUsername: vi.fn() },
  };
  // The stubs must be in place before guestName is imported below, so that its modules load with
  // them.
  vi.stubGlobal("document", {
    getElementById: (id: keyof typeof inputs) => inputs[id],
    addEventListener: () => {},
  });
  const { applyDisplayNameFromUserMe } = await import("./guestName");
  const displayName = `Foxy-${"x".repeat(30)}`;
  const player = { publicId: "p", displayName };
  // A player without a linked account changes neither input, so the calls counted below come from
  // the second call alone.
  expect(applyDisplayNameFromUserMe({ user: {}, player })).toBeNull();
  expect(applyDisplayNameFromUserMe({ user: { phone: "+98" }, player })).toBe(displayName);
  expect(inputs["account-username-input"].applyStoredUsername.mock.calls).toEqual([[displayName]]);
  expect(inputs["guest-username-input"].applyStoredUsername.mock.calls).toEqual([
    [`Foxy${"x".repeat(23)}`],
  ]);
});
