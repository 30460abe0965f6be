import { expect, test } from "vitest";
import type { Winner } from "../../../protocol/match/winner";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { Seat } from "../seats/Seat";
import { WinnerVotes } from "./WinnerVotes";

const seats = ["fox", "owl", "cat", "dog"].map((persistentId, i) => {
  const record = { clientID: `client0${i}`, persistentId, username: persistentId };
  return new Seat({ ...record, isCreator: false, isKicked: false }, () => {});
});
const [fox, owl, cat, dog] = seats;

test("the figures are those of the first player who stands by them and can be read", () => {
  const votes = new WinnerVotes(testGameConfig());
  const say = (seat: Seat, winner: Winner, gold: unknown) => {
    const allPlayersStats = { client00: { gold: [gold] } };
    const report = { reportId: `${winner}`, outcomeDigest: "digest", allPlayersStats };
    votes.add(seat, { type: "winner", winner, ...report });
    votes.count(seats.length);
  };
  say(fox, ["nation", "Rome"], "1");
  say(fox, ["nation", "Persia"], "2");
  say(owl, ["nation", "Rome"], 3);
  say(cat, ["nation", "Rome"], "4");
  expect(votes.outcome).toBeUndefined();
  say(dog, ["nation", "Rome"], "5");
  expect(votes.outcome).toMatchObject({
    winner: ["nation", "Rome"],
    allPlayersStats: { client00: { gold: [4n] } },
  });
});
