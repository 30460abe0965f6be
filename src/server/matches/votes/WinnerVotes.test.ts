/*
 * Follows one match of four players through changed and competing winner reports, up to the
 * majority that fixes the outcome and its statistics.
 */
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

test("the statistics come from the first valid report for the winner that is not withdrawn", () => {
  const votes = new WinnerVotes(testGameConfig(), new Set(["client00"]));
  const addReport = (seat: Seat, winner: Winner, gold: unknown) => {
    const allPlayersStats = { client00: { gold: [gold] }, stranger: {} };
    const report = { reportId: `${winner}`, outcomeDigest: "digest", allPlayersStats };
    votes.add(seat, { type: "winner", winner, ...report });
    votes.count(seats.length);
  };
  addReport(fox, ["nation", "Rome"], "1");
  addReport(fox, ["nation", "Persia"], "2");
  // Fox's switch removed the first claim for Rome with its statistics. Rome now only ties with
  // Persia, which holds statistics, so owl's are passed over.
  addReport(owl, ["nation", "Rome"], 3);
  addReport(cat, ["nation", "Rome"], "4");
  expect(votes.outcome).toBeUndefined();
  // Cat's report put Rome ahead, so its statistics were kept, but 2 * 2 > 4 fails. Dog's third
  // report decides without replacing them.
  addReport(dog, ["nation", "Rome"], "5");
  expect(votes.outcome?.winner).toEqual(["nation", "Rome"]);
  expect(votes.outcome?.allPlayersStats).toEqual({ client00: { gold: [4n] } });
});
