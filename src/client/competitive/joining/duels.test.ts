/*
 * Checks the order in which slots are tried for a game, the length of a prompt's snooze, and the
 * text for the time that a challenge has left. The fake clock only moves when a test advances it,
 * so limits can be checked to the millisecond. Modules are imported inside the tests, after the
 * page or the texts have been faked.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";
import { stubPageTexts } from "../../foundation/testing/stubPageTexts";

beforeEach(() => void vi.useFakeTimers());

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("the most likely slots of a game come first", async () => {
  openFakePage({ activeDeploymentSlot: undefined });
  const { joinSlotCandidates } = await import("./duelJoins");
  expect(joinSlotCandidates("game0001", "green")).toEqual(["green"]);
  expect(joinSlotCandidates("game0001", "green", true)).toEqual(["green", "blue"]);
  expect(joinSlotCandidates("game0001", null)).toEqual(["blue", "green"]);
  expect(joinSlotCandidates("game0001", "red")).toEqual([null]);
});

test("the snooze of a prompt ends after five minutes", async () => {
  openFakePage();
  const { isDuelPromptSnoozed, snoozeDuelPrompt } = await import("./duelPrompts");
  // Valid JSON, but not an object of snoozes, so it has to be read as empty.
  sessionStorage.setItem("duel_prompt_snooze_v1", "[null]");
  expect(isDuelPromptSnoozed("0")).toBe(false);
  snoozeDuelPrompt("duel");
  vi.advanceTimersByTime(299_999);
  expect(isDuelPromptSnoozed("duel")).toBe(true);
  // Now the clock equals the stored end, which no longer counts as snoozed.
  vi.advanceTimersByTime(1);
  expect(isDuelPromptSnoozed("duel")).toBe(false);
  expect(sessionStorage.getItem("duel_prompt_snooze_v1")).toBe("{}");
});

test.each([
  [25.5 * 60, "1d 1h"],
  [5 * 60 + 12, "5h 12m"],
  [59, "59m"],
  [0, "soon"],
])("a challenge that ends in %d minutes shows %s", async (minutes, text) => {
  // Makes the import below evaluate the module anew for each row.
  vi.resetModules();
  const page = stubPageTexts("en", {
    "duel_challenge.expires_in": "{time}",
    "duel_challenge.expired_soon": "soon",
  });
  const { challengeExpiryText } = await import("./duelPrompts");
  expect(challengeExpiryText(Date.now() + minutes * 60_000)).toBe(text);
  page.remove();
});
