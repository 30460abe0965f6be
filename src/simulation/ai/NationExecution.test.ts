/*
 * Runs small matches to check how computer players spawn, start to attack and stop, and how two of
 * their parts work alone. The first tests add executions to a game and advance its ticks. The
 * embargo and MIRV tests call `EmbargoBehavior` and `ComputerPlayer` by hand instead, so that they
 * can set relations, gold and random numbers exactly.
 */
import { describe, expect, it, vi } from "vitest";
import { GameMode, PlayerType, Relation, UnitType } from "../../protocol/vocabulary";
import { Cell } from "../board/Cell";
import { Nation, PlayerInfo } from "../model/PlayerInfo";
import { constantRandom } from "../testing/constantRandom";
import { plains } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { AiPlayerExecution } from "./AiPlayerExecution";
import { ActionSchedule } from "./actionSchedule";
import { ComputerPlayer } from "./ComputerPlayer";
import { EmbargoBehavior } from "./diplomacy/EmbargoBehavior";
import { NationExecution } from "./NationExecution";

describe("a nation", () => {
  const info = new PlayerInfo("Atlantis", PlayerType.Nation, null, "atlantis");
  // Covers columns 0 to 29, so the cell at column 60 lies outside and must be given up for a place
  // in the area.
  const area = { x: 0, y: 0, width: 30, height: 120 };

  // The first range is a radius of 25 around column 60 without its upper end: 60 - 25 = 35 and 60
  // + 24 = 84.
  it.each([
    ["near its place on the map", new Cell(60, 60), undefined, [35, 84]],
    ["within its team's spawn area", new Cell(60, 60), area, [0, 29]],
    ["anywhere if it has no place on the map", undefined, undefined, [0, 119]],
  ])("spawns %s, then attacks with half of its troops", (_where, cell, teamArea, columns) => {
    const { game, tick } = testGame({
      map: plains(120, 120),
      fromSpawnPhase: true,
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    });
    game.teamSpawnArea = () => teamArea;
    const driver = new NationExecution("match", new Nation(cell, info));
    game.addExecution(driver);
    // No tier has a period above 79 ticks, so 101 ticks contain at least one attack tick.
    tick(101);
    const nation = game.player("atlantis");
    const column = game.x(nation.spawnTile() ?? Number.NaN);
    expect(column).toBeGreaterThanOrEqual(columns[0]);
    expect(column).toBeLessThanOrEqual(columns[1]);

    const troops = nation.troops();
    while (nation.outgoingAttacks().length === 0) tick();
    // `troops` was read before the wait, so the ratio is only roughly a half. One digit of
    // precision accepts a difference below 0.05.
    expect(nation.outgoingAttacks()[0].troops() / troops).toBeCloseTo(0.5, 1);

    // A player without land counts as dead, which the driver notices in its next tick.
    for (const tile of nation.tiles()) nation.relinquish(tile);
    tick();
    expect(driver.isActive()).toBe(false);
  });
});

it("an AiPlayerExecution plays for its human, and ends if there is no such player", () => {
  const { game, players, tick } = testGame({ map: ["hhh..."], players: { human: {} } });
  const [driver, lost] = ["human-client", "nobody"].map((id) => new AiPlayerExecution("match", id));
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  game.addExecution(driver, lost);
  tick(3);
  expect(players.human.outgoingAttacks()).toHaveLength(1);
  expect(lost.isActive()).toBe(false);
  expect(warn).toHaveBeenCalledWith("AiPlayerExecution: no player for clientID nobody");
});

it("embargoes worsen a nation's relation while they last, and a good relation ends its own embargo", () => {
  const { game, players } = testGame({
    map: ["rh"],
    players: { red: { type: PlayerType.Nation }, human: {} },
  });
  const { red, human } = players;
  const behavior = new EmbargoBehavior(game, red, Relation.Friendly);
  // Updates twice in a row, so that an embargo that counted again in every update could show in
  // the relation.
  const relationAfter = (change: () => void) => {
    change();
    behavior.updateRelationsFromEmbargos();
    behavior.updateRelationsFromEmbargos();
    return red.relation(human);
  };
  red.updateRelation(human, 10);
  expect(relationAfter(() => human.addEmbargo(red, false))).toBe(Relation.Distrustful);
  expect(relationAfter(() => human.stopEmbargo(red))).toBe(Relation.Neutral);

  const embargoAfter = (change: number) => {
    red.updateRelation(human, change);
    behavior.handleEmbargoesToHostileNations();
    return red.hasEmbargoAgainst(human);
  };
  // The changes add up. The embargo starts after the loss of 65, outlasts the first gain of 60,
  // and ends with the second, since this behaviour was created with `Relation.Friendly` as its
  // limit.
  expect([-65, 60, 60].map(embargoAfter)).toEqual([true, true, false]);
});

it("a nation buys nothing else when it has ordered a MIRV", () => {
  const gold = 10n ** 9n;
  const { game, players, tick } = testGame({
    map: plains(100, 100),
    players: {
      red: { type: PlayerType.Nation, gold, land: [0, 0, 40, 10] },
      leader: { land: [0, 10, 100, 90] },
    },
  });
  const { red } = players;
  red.buildUnit(UnitType.MissileSilo, 0);
  const city = red.buildUnit(UnitType.City, game.ref(20, 5));
  const random = constantRandom(0.99);
  const ratios = { trigger: 0.5, reserve: 0.3, expand: 0.1 };
  // A period drawn from 1 up to but excluding 2 is 1, with attack tick 0. So each `tick` after the
  // first is a full turn.
  const mind = new ComputerPlayer(
    random,
    game,
    red,
    new ActionSchedule(random, 1, 2),
    ratios,
    null,
  );
  mind.tick(0);
  // Leaves exactly the price of one MIRV, so any other purchase would make it unaffordable. The
  // `tick` before only created the behaviours and sent the opening attack.
  red.removeGold(red.gold() - red.costOf(UnitType.MIRV));
  mind.tick(0);
  tick(2);
  // The order is carried out in the ticks after the turn. A city still at level 1 shows that no
  // gold went into an upgrade.
  expect([red.units(UnitType.MIRV).length, city.level()]).toEqual([1, 1]);
});
