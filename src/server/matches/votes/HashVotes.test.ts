import { expect, test } from "vitest";
import { HashVotes } from "./HashVotes";

test("who is alone for a while cannot put the others in the wrong", () => {
  const votes = new HashVotes();
  expect(votes.add(10, "stays", 1, 1)).toBeUndefined();
  expect(votes.tiedTurn).toBeUndefined();
  expect(votes.add(10, "returns", 2, 2)).toBeUndefined();
  expect(votes.tiedTurn).toBe(10);
  expect(votes.decide(10, 2)?.clients).toEqual([{ clientID: "stays", hash: 1 }]);
});
