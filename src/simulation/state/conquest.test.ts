/*
 * Conquers players in small test games and checks gold, messages and ship ownership. The first
 * test makes the conquests inside an execution's init, because the events it compares are in the
 * updates that begin returns. The second calls conquerPlayer directly and looks at the owner of a
 * warship before and after the loser disconnects.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { GameMode, PlayerType, UnitType } from "../../protocol/vocabulary";
import { testGame } from "../testing/testGame";

describe("conquering a player", () => {
  it("gives the player's gold, unless the player is a human who never attacked", () => {
    const { game, players, begin } = testGame({
      map: ["r"],
      players: {
        red: { gold: 0n },
        idle: { gold: 500n },
        fighter: { gold: 1_250_000n },
        nation: { gold: 70n, type: PlayerType.Nation },
      },
    });
    const { red, idle, fighter, nation } = players;
    // This attack of 10 troops is what separates the fighter from the idle human. The nation has
    // no recorded attack either, yet still pays.
    game.stats().attack(fighter, red, 10);
    const updates = begin({
      init() {
        for (const loser of [idle, fighter, nation]) game.conquerPlayer(red, loser);
      },
      tick() {},
      isActive: () => false,
    });
    expect(updates[GameUpdateType.ConquestEvent].map(({ gold }) => gold)).toEqual([
      0n,
      1_250_000n,
      70n,
    ]);
    expect(
      updates[GameUpdateType.DisplayEvent].map(({ message, params }) => [message, params]),
    ).toEqual([
      ["events_display.conquered_no_gold", { name: "idle" }],
      ["events_display.received_gold_from_conquest", { name: "fighter", gold: "1.25M" }],
      ["events_display.received_gold_from_conquest", { name: "nation", gold: "70" }],
    ]);
    // Red gets 1,250,000 + 70 = 1,250,070. The idle player keeps the 500, so that gold is neither
    // moved nor destroyed.
    expect([red.gold(), idle.gold(), fighter.gold()]).toEqual([1_250_070n, 500n, 0n]);
  });

  it("gives the ships of a disconnected team mate", () => {
    const { game, players } = testGame({
      map: ["rb~~", "~~~~"],
      players: { red: { team: "Red" }, blue: { team: "Red", gold: 10_000_000n } },
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    });
    const { red, blue } = players;
    const warship = blue.buildUnit(UnitType.Warship, 2, { patrolTile: 2 });
    game.conquerPlayer(red, blue);
    // Being on the same team isn't enough: the ship stays with blue while blue is connected.
    expect(warship.owner()).toBe(blue);
    blue.markDisconnected(true);
    game.conquerPlayer(red, blue);
    expect(warship.owner()).toBe(red);
  });
});
