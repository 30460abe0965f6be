import { expect, test } from "vitest";
import { HashVotes } from "./HashVotes";

test("who is alone for a while cannot put the others in the wrong", () => {
  const votes = new HashVotes(false);
  expect(votes.add(10, "stays", 1, 1)).toBeUndefined();
  expect(votes.areDisputed).toBe(false);
  expect(votes.add(10, "returns", 2, 2)).toBeUndefined();
  expect(votes.areDisputed).toBe(true);
  expect(votes.settle(new Map([[10, 2]]))).toMatchObject([
    { clients: [{ clientID: "stays", hash: 1 }] },
  ]);
});

test("who goes astray hears of it each time", () => {
  const votes = new HashVotes(false);
  for (const turn of [10, 20, 30, 40]) {
    votes.add(turn, "astray", 666, 3);
    votes.add(turn, "one", 1, 3);
    expect(votes.add(turn, "other", 1, 3)?.clients).toEqual([{ clientID: "astray", hash: 666 }]);
  }
});

test("where coins hang on it, no majority is right against a replay", () => {
  const votes = new HashVotes(true);
  const liars = Array.from({ length: 10 }, (_, i) => `liar${i}`);
  const say = (turn: number, honest: number) => {
    const minorities = liars.map((liar) => votes.add(turn, liar, 666, 11));
    return [...minorities, votes.add(turn, "honest", honest, 11)].filter(Boolean);
  };
  // A replay that comes to a state of its own proves nothing.
  expect(say(10, 1)).toEqual([]);
  expect(votes.areDisputed).toBe(true);
  expect(votes.settle(new Map([[10, 99]]))).toEqual([]);
  expect(votes.areDisputed).toBe(false);

  for (const turn of [20, 30, 40]) {
    expect(say(turn, turn)).toEqual([]);
    expect(votes.areDisputed).toBe(true);
    const [{ clients, ...facts }, ...more] = votes.settle(new Map([[turn, turn]]));
    expect(facts).toEqual({ turn, correctHash: turn, clientsWithCorrectHash: 1 });
    expect([clients.map(({ clientID }) => clientID), more]).toEqual([liars, []]);
  }
  // Now they are known: nobody plays again for them, but they are told what is settled.
  say(50, 50);
  expect(votes.areDisputed).toBe(false);
  expect(votes.add(40, "liar0", 666, 11)?.clients).toEqual([{ clientID: "liar0", hash: 666 }]);
});

test.each([
  ["takes it back", (votes: HashVotes, turn: number) => void votes.add(turn, "liar", turn, 3)],
  [
    "tells it of a turn that is soon too old",
    (votes: HashVotes, turn: number) => void votes.add(turn + 3000, "honest", 1, 3),
  ],
])("a lone liar who %s is soon not heeded, and slows down nobody", (_, evade) => {
  const votes = new HashVotes(true);
  const lie = (turn: number) => {
    votes.add(turn, "honest", turn, 3);
    votes.add(turn, "liar", 666, 3);
  };
  for (const turn of [10, 4010, 8010]) {
    lie(turn);
    expect(votes.areDisputed).toBe(true);
    evade(votes, turn);
    votes.settle(new Map([[turn, turn]]));
  }
  lie(12010);
  expect([votes.areDisputed, votes.areCredible]).toEqual([false, true]);
});
