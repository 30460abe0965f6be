/*
 * Fills the store for one owner up to its limit, then moves the clock to check both ways an entry
 * disappears.
 */
import { expect, test, vi } from "vitest";
import { NewLobbies } from "./NewLobbies";
import { firstPrivateConfig } from "./privateConfig";

test("a new lobby waits for its host while others open thousands, but not for long", () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  const lobbies = new NewLobbies();
  const add = (gameID: string, archiveOwner: string) =>
    lobbies.add(gameID, { archiveOwner, config: firstPrivateConfig });
  add("elsewhere", "2.2.2.2");
  add("neighbour", "1.1.1.1");
  // With "neighbour", these 99,999 lobbies make exactly 100,000 for the owner, so the next one
  // pushes out the oldest.
  for (let i = 1; i < 100_000; i++) add(`${i}`, "1.1.1.1");
  expect(lobbies.find("neighbour")).toBeDefined();
  add("last", "1.1.1.1");
  expect(lobbies.find("neighbour")).toBeUndefined();
  expect(lobbies.find("elsewhere")).toBeDefined();
  // An age of exactly 120,000 ms already counts as too old.
  vi.advanceTimersByTime(120_000);
  add("later", "1.1.1.1");
  expect(["elsewhere", "last", "later"].map((id) => lobbies.find(id) !== undefined)).toEqual([
    false,
    false,
    true,
  ]);
  vi.useRealTimers();
});
