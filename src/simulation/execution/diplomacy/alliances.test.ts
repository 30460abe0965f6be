/*
 * Plays alliance requests, rejections, breaks and renewals on maps a few tiles wide and checks the
 * players' state together with the updates for the page. Each test builds its own match. `begin`
 * starts executions and returns the updates they cause, and `tick` lets time pass where an answer
 * or an expiry depends on it. Some tests create the alliance directly on the model, so that only
 * the execution under test goes through the game loop.
 */
import { expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { GameMode, Relation, UnitType } from "../../../protocol/vocabulary";
import { testGame } from "../../testing/testGame";
import { AllianceExtensionExecution } from "./AllianceExtensionExecution";
import { AllianceRejectExecution } from "./AllianceRejectExecution";
import { AllianceRequestExecution } from "./AllianceRequestExecution";
import { BreakAllianceExecution } from "./BreakAllianceExecution";

vi.spyOn(console, "warn").mockImplementation(() => {});

/**
 * Each player owns three tiles of a single row, so a tile's number is its column: 4 is blue's and
 * 7 is green's.
 */
const neighbours = () =>
  testGame({ map: ["rrrbbbggg"], players: { red: {}, blue: {}, green: {} } });

it("makes an alliance when both players ask, and deletes their bombs on each other", () => {
  const { players, begin, tick } = neighbours();
  const { red, blue, green } = players;
  // Red's embargo is temporary and blue's is not. The alliance lifts only the temporary one.
  red.addEmbargo(blue, true);
  blue.addEmbargo(red, false);
  const bomb = (type: UnitType, targetTile: number) => red.buildUnit(type, 0, { targetTile });
  // The atom bomb and the MIRV aim at blue, the hydrogen bomb at green.
  const [atBlue, atGreen, mirv] = [
    bomb(UnitType.AtomBomb, 4),
    bomb(UnitType.HydrogenBomb, 7),
    bomb(UnitType.MIRV, 4),
  ];
  begin(new AllianceRequestExecution(red, "blue"));
  tick(10);
  expect(red.isAlliedWith(blue)).toBe(false);

  // Blue's own request answers red's open one, so no separate accept is needed.
  const updates = begin(new AllianceRequestExecution(blue, "red"));
  expect([red.isAlliedWith(blue), red.relation(blue), blue.relation(red)]).toEqual([
    true,
    Relation.Friendly,
    Relation.Friendly,
  ]);
  expect([red.hasEmbargoAgainst(blue), blue.hasEmbargoAgainst(red)]).toEqual([false, true]);
  // Only the atom bomb goes. The hydrogen bomb threatens a third player, and the MIRV keeps flying
  // although it aims at the new ally. Hence the count of 1 in both messages.
  expect([atBlue, atGreen, mirv].map((unit) => unit.isActive())).toEqual([false, true, true]);
  expect(updates[GameUpdateType.DisplayEvent]).toMatchObject([
    {
      message: "events_display.alliance_nukes_destroyed_outgoing",
      playerID: red.smallID(),
      params: { name: "blue", count: 1 },
    },
    {
      message: "events_display.alliance_nukes_destroyed_incoming",
      playerID: blue.smallID(),
      params: { name: "red", count: 1 },
    },
  ]);
  expect(green.alliances()).toEqual([]);
});

it("ends a request without an answer", () => {
  const { players, begin, tick } = neighbours();
  const request = new AllianceRequestExecution(players.red, "blue");
  begin(request);
  // The request is still open after these 200 ticks. The next tick closes it with a refusal and
  // ends the execution.
  tick(200);
  expect([players.blue.incomingAllianceRequests().length, request.isActive()]).toEqual([1, true]);
  const updates = tick();
  expect(updates[GameUpdateType.AllianceRequestReply]).toMatchObject([{ accepted: false }]);
  expect([players.blue.incomingAllianceRequests().length, request.isActive()]).toEqual([0, false]);
});

it("rejects only existing requests", () => {
  const { players, begin } = neighbours();
  const { red, blue } = players;
  begin(new AllianceRequestExecution(red, "blue"));
  // Green never asked blue and "nobody" is no player, so only red's request yields a reply.
  const replies = begin(
    new AllianceRejectExecution("green", blue),
    new AllianceRejectExecution("nobody", blue),
    new AllianceRejectExecution("red", blue),
  )[GameUpdateType.AllianceRequestReply];
  expect(replies).toMatchObject([{ accepted: false, request: { requestorID: red.smallID() } }]);
});

it("a broken alliance worsens the traitor's relations with all neighbours except the victim's team mates", () => {
  const { players, begin, tick } = testGame({
    map: ["gggrrrfff~bb"],
    players: {
      red: { team: "Red" },
      blue: { team: "Blue" },
      friend: { team: "Blue" },
      green: { team: "Green" },
    },
    config: { gameMode: GameMode.Team, playerTeams: 3 },
  });
  const { red, blue, friend, green } = players;
  // Made without executions, so the break is the first diplomatic action in the game loop.
  red.createAllianceRequest(blue)?.accept();
  begin(new BreakAllianceExecution(red, "blue"), new BreakAllianceExecution(red, "green"));
  tick();
  expect([red.isAlliedWith(blue), red.isTraitor()]).toEqual([false, true]);
  // Blue is the victim. Green and friend both border red, but friend is in blue's team and stays
  // neutral.
  expect([blue, green, friend].map((player) => player.relation(red))).toEqual([
    Relation.Hostile,
    Relation.Distrustful,
    Relation.Neutral,
  ]);
});

it("extends an alliance when both players ask for it", () => {
  const { players, begin, tick } = neighbours();
  const { red, blue } = players;
  red.createAllianceRequest(blue)?.accept();
  tick(100);
  const ask = (from: typeof red, to: string) =>
    begin(new AllianceExtensionExecution(from, to))[GameUpdateType.DisplayEvent].map(
      ({ message, playerID }) => [message, playerID],
    );
  const expiry = red.alliances()[0].expiresAt();
  expect(ask(red, "green")).toEqual([]);
  expect(ask(red, "blue")).toEqual([["events_display.wants_to_renew_alliance", blue.smallID()]]);
  expect(ask(red, "blue")).toEqual([]);
  expect(ask(blue, "red")).toEqual([
    ["events_display.alliance_renewed", blue.smallID()],
    ["events_display.alliance_renewed", red.smallID()],
  ]);
  // The term restarts at the renewal instead of being added to the old one: 100 ticks of waiting
  // and the three earlier asks move the expiry by 103.
  expect(red.alliances()[0].expiresAt()).toBe(expiry + 103);
});
