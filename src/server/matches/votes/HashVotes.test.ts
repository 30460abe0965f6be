/*
 * Checks how votes on a turn's hash end in a decision, a dispute or a report of wrong clients. The
 * tests feed hashes to `add` and, where votes cannot decide, pass a replay's hashes to `settle`.
 * Faults build up across the turns of one instance, so the order of calls matters.
 */
import { expect, test } from "vitest";
import { HashVotes } from "./HashVotes";

test("a player who was alone for a while does not decide which state is right", () => {
  const votes = new HashVotes(false);
  expect(votes.add(10, "stays", 1, 1)).toBeUndefined();
  expect(votes.areDisputed).toBe(false);
  // One vote of two is not more than half, and both players have voted, so only a replay can
  // decide.
  expect(votes.add(10, "returns", 2, 2)).toBeUndefined();
  expect(votes.areDisputed).toBe(true);
  expect(votes.settle(new Map([[10, 2]]))).toMatchObject([
    { clients: [{ clientID: "stays", hash: 1 }] },
  ]);
});

test("a client with a wrong state is reported each time", () => {
  const votes = new HashVotes(false);
  for (const turn of [10, 20, 30, 40]) {
    votes.add(turn, "wrong", 666, 3);
    votes.add(turn, "right1", 1, 3);
    // The second vote for 1 decides, as 2 * 2 > 3. Turn 40 is still reported after three faults,
    // because faults only limit disputes.
    expect(votes.add(turn, "right2", 1, 3)?.clients).toEqual([{ clientID: "wrong", hash: 666 }]);
  }
});

test("in matches for coins, a replay overrules the majority", () => {
  const votes = new HashVotes(true);
  const liars = Array.from({ length: 10 }, (_, i) => `liar${i}`);
  const addHashes = (turn: number, honest: number) => {
    const minorities = liars.map((liar) => votes.add(turn, liar, 666, 11));
    return [...minorities, votes.add(turn, "honest", honest, 11)].filter(Boolean);
  };
  // A replay proves nothing if no client agrees with it.
  expect(addHashes(10, 1)).toEqual([]);
  expect(votes.areDisputed).toBe(true);
  expect(votes.settle(new Map([[10, 99]]))).toEqual([]);
  expect(votes.areDisputed).toBe(false);

  for (const turn of [20, 30, 40]) {
    expect(addHashes(turn, turn)).toEqual([]);
    expect(votes.areDisputed).toBe(true);
    const [{ clients, ...comparison }, ...otherMinorities] = votes.settle(new Map([[turn, turn]]));
    expect(comparison).toEqual({ turn, correctHash: turn, clientsWithCorrectHash: 1 });
    expect([clients.map(({ clientID }) => clientID), otherMinorities]).toEqual([liars, []]);
  }
  // By now the liars cause no more replays, but they are still reported for decided turns.
  addHashes(50, 50);
  // Three settled replays gave each liar three faults, so only the honest hash still has a client
  // that can cause a dispute.
  expect(votes.areDisputed).toBe(false);
  expect(votes.add(40, "liar0", 666, 11)?.clients).toEqual([{ clientID: "liar0", hash: 666 }]);
});

test.each([
  ["corrects the hash", (votes: HashVotes, turn: number) => void votes.add(turn, "liar", turn, 3)],
  [
    "sends it for a turn that is soon too old",
    (votes: HashVotes, turn: number) => void votes.add(turn + 3000, "honest", 1, 3),
  ],
])("a single liar who %s soon causes no more replays", (_title, evade) => {
  const votes = new HashVotes(true);
  const lie = (turn: number) => {
    votes.add(turn, "honest", turn, 3);
    votes.add(turn, "liar", 666, 3);
  };
  for (const turn of [10, 4010, 8010]) {
    lie(turn);
    expect(votes.areDisputed).toBe(true);
    // A corrected hash leaves nothing to report, but `settle` blames the change itself. A turn
    // 3000 later would push the disputed one out if open disputes did not extend the kept range to
    // 6000.
    evade(votes, turn);
    votes.settle(new Map([[turn, turn]]));
  }
  lie(12010);
  expect([votes.areDisputed, votes.isReplayUseful]).toEqual([false, true]);
});

test("a dispute is forgotten if no replay decides it for a long time", () => {
  const votes = new HashVotes(true);
  for (const turn of [10, 6010]) {
    votes.add(turn, "honest", 1, 2);
    votes.add(turn, "liar", 666, 2);
  }
  const minorities = votes.settle(
    new Map([
      [10, 1],
      [6010, 1],
    ]),
  );
  // Adding turn 6010 dropped turn 10, since turns up to 6010 - 6000 = 10 are deleted.
  expect(minorities.map(({ turn }) => turn)).toEqual([6010]);
});
