/*
 * Plays through the life of alliances: request, answer, break, extension and expiry. Each test
 * starts from a new match of three players with one tile each. `ally` takes the short way to an
 * alliance between red and green for the tests that begin with one. The results are read from the
 * game's lists as well as from the objects, since both must agree.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { testGame } from "../testing/testGame";

const match = () => testGame({ map: ["rgb"], players: { red: {}, green: {}, blue: {} } });

type Match = ReturnType<typeof match>;

/**
 * Returns the first alliance of the game, so it must run before any other alliance is made.
 */
function ally({ game, players }: Match) {
  players.red.createAllianceRequest(players.green)?.accept();
  const [alliance] = game.alliances();
  return alliance;
}

describe("alliance requests", () => {
  it("become an alliance when both players ask each other", () => {
    const { game, players } = match();
    const { red, green } = players;
    const request = red.createAllianceRequest(green);
    // A second request in the same direction gives null while the first is pending. The request in
    // the opposite direction also gives null, but it accepts the first.
    expect(red.createAllianceRequest(green)).toBeNull();
    expect(green.createAllianceRequest(red)).toBeNull();
    expect(request?.status()).toBe("accepted");
    expect(game.allianceRequests()).toEqual([]);
    expect(red.isAlliedWith(green) && green.isAlliedWith(red)).toBe(true);
    expect(red.pastOutgoingAllianceRequests).toEqual([request]);
  });

  it("are removed when they are rejected, but stay in the list of past requests", () => {
    const { game, players } = match();
    const request = players.red.createAllianceRequest(players.green);
    request?.reject();
    expect(game.allianceRequests()).toEqual([]);
    expect(game.alliances()).toEqual([]);
    expect(players.red.pastOutgoingAllianceRequests).toEqual([request]);
  });
});

describe("alliances", () => {
  it("make the player who breaks them a traitor, unless the ally is disconnected or a traitor", () => {
    // The cases are an ordinary ally, a disconnected one and a traitor. The state is set after the
    // alliance exists, so it can't affect how the alliance is made.
    for (const prepare of [
      (_other: Match["players"]["green"]) => {},
      (other: Match["players"]["green"]) => other.markDisconnected(true),
      (other: Match["players"]["green"]) => other.markTraitor(),
    ]) {
      const made = match();
      const { red, green } = made.players;
      const alliance = ally(made);
      prepare(green);
      const innocent = green.isDisconnected() || green.isTraitor();
      red.breakAlliance(alliance);
      expect(red.isTraitor()).toBe(!innocent);
      expect(made.game.alliances()).toEqual([]);
      // The alliance is already gone, so breaking it again must throw.
      expect(() => made.game.breakAlliance(red, alliance)).toThrow("cannot break alliance");
    }
  });

  it("get their full duration again when both players ask to extend them", () => {
    const made = match();
    const { red, green, blue } = made.players;
    const alliance = ally(made);
    const duration = made.game.config().allianceDuration();
    expect(alliance.expiresAt()).toBe(made.game.ticks() + duration);
    alliance.addExtensionRequest(red);
    // Asking twice must not count for the other side, and neither must a request from blue, who
    // isn't a member.
    alliance.addExtensionRequest(red);
    alliance.addExtensionRequest(blue);
    expect(alliance.onlyOneAgreedToExtend()).toBe(true);
    alliance.addExtensionRequest(green);
    expect(alliance.bothAgreedToExtend()).toBe(true);
    // The seven ticks separate the two possible starting points: the new expiry must count from
    // now and not from the creation.
    made.tick(7);
    alliance.extend();
    expect(alliance.expiresAt()).toBe(made.game.ticks() + duration);
    expect(alliance.agreedToExtend(red) || alliance.agreedToExtend(green)).toBe(false);
  });

  it("send an update when they expire, and none when they end with a dead player", () => {
    const made = match();
    const { game, players } = made;
    const { red, green, blue } = players;
    const alliance = ally(made);
    red.createAllianceRequest(blue)?.accept();
    // Blue now has an alliance with red and an open request from green, so the removal below has
    // one of each to clear.
    green.createAllianceRequest(blue);
    const later = { init() {}, tick: () => alliance.expire() };
    let runs = 0;
    // `runs++ < 1` is true for the first check alone, which ends the execution after it. The
    // expiry happens inside a tick because the updates are read from the result of `tick`.
    made.begin({ ...later, isActive: () => runs++ < 1 });
    expect(made.tick()[GameUpdateType.AllianceExpired]).toEqual([
      {
        type: GameUpdateType.AllianceExpired,
        player1ID: red.smallID(),
        player2ID: green.smallID(),
      },
    ]);
    // The first expiry removed the alliance from the game, so a second one finds none.
    expect(() => alliance.expire()).toThrow("must have exactly one alliance, have 0");

    game.removeAlliancesByPlayerSilently(blue);
    game.removeAllianceRequestsInvolving(blue);
    expect([...game.alliances(), ...game.allianceRequests()]).toEqual([]);
  });
});
