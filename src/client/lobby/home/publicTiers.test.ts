/*
 * Checks both sides of the grace period: a lobby exactly 15 seconds late is still offered, and one
 * 16 seconds late is not.
 */
import { expect, test } from "vitest";
import { findTierLobby } from "./publicTiers";

test.each([
  ["has no start yet", undefined, true],
  ["is 15 seconds late", -15_000, true],
  ["is 16 seconds late", -16_000, false],
])("a card offers a lobby that %s: %s", (_, delay, isFound) => {
  const now = 1_700_000_000_000;
  const lobby = {
    gameID: "AbCd1234",
    numClients: 3,
    publicGameType: "public_10" as const,
    startsAt: delay && now + delay,
  };
  expect(findTierLobby([lobby], now)).toBe(isFound ? lobby : undefined);
});
