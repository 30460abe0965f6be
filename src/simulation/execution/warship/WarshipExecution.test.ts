/*
 * Runs WarshipExecution on small drawn maps and checks patrol, repair, choice of targets, capture
 * and the life of its shells. The sea helper gives red a port and an alliance with friend, and its
 * launch can return the ship at once, since the warship is built in init without a tick. Foreign
 * ships are placed as plain units with no execution, so they stay still and do not shoot back.
 */
import { describe, expect, it } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../model/Unit";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { WarshipExecution } from "./WarshipExecution";

/** Red's coast is on the left and blue's on the right, with a sea between them. */
function sea(width = 200) {
  const match = testGame({
    map: drawRows(width, 60, (x) => (x < 4 ? "r" : x >= width - 4 ? "b" : "~")),
    players: { red: { gold: 10_000_000n }, blue: { gold: 10_000_000n }, friend: {} },
  });
  const { game, players, begin } = match;
  const at = (x: number, y = 30) => game.ref(x, y);
  const port = players.red.buildUnit(UnitType.Port, at(3));
  players.red.createAllianceRequest(players.friend)?.accept();
  const launch = (patrolTile: number) => {
    begin(new WarshipExecution({ owner: players.red, patrolTile }));
    return players.red.units(UnitType.Warship)[0];
  };
  return { ...match, at, port, launch };
}

describe("a warship", () => {
  it("patrols around its tile, and gets health while its owner has a port", () => {
    const { game, tick, at, port, launch } = sea();
    const warship = launch(at(60));
    warship.modifyHealth(-500);
    const places = new Set<number>();
    for (let i = 0; i < 300; i++) {
      tick();
      // The first ticks are left out, as the ship is still sailing from the port at x 3 to its
      // patrol area.
      if (i > 100) places.add(warship.tile());
      expect(game.isWater(warship.tile()) || warship.tile() === port.tile()).toBe(true);
    }
    // Health starts at 1000: 500 are taken away, and 300 ticks with a port give back 300.
    expect(warship.health()).toBe(800);
    expect(places.size).toBeGreaterThan(50);
    for (const place of places) expect(Math.abs(game.x(place) - 60)).toBeLessThanOrEqual(60);
    port.delete();
    tick(10);
    expect(warship.health()).toBe(800);
  });

  // The tile numbers are row times width plus column: 30 * 200 + 60 is the same as at(60), and 30
  // * 200 + 1 lies on red's coast.
  it.each([
    { name: "without a port", patrolTile: 30 * 200 + 60, hasPort: false },
    { name: "for a land tile", patrolTile: 30 * 200 + 1, hasPort: true },
    { name: "for an invalid tile", patrolTile: 5.5, hasPort: true },
  ])("is not built $name", ({ patrolTile, hasPort }) => {
    const { game, players, tick, port, launch } = sea();
    if (!hasPort) port.delete();
    expect(launch(patrolTile)).toBeUndefined();
    tick();
    // Red has paid 125,000 for the port and nothing for a warship.
    expect([game.executions(), players.red.gold()]).toEqual([[], 9_875_000n]);
  });

  it("chooses another destination if it can't reach the first", () => {
    const { tick, at, launch } = sea();
    const warship = launch(at(60));
    // x 198 is on blue's coast, so the path search fails, patrol drops the tile and the next tick
    // picks another.
    warship.setTargetTile(at(198));
    tick(3);
    expect(warship.targetTile()).not.toBe(at(198));
    expect(warship.tile()).not.toBe(at(3));
  });

  it("fires once at each transport ship, before it fires at warships", () => {
    const { players, tick, at, launch } = sea();
    const { blue } = players;
    const enemy = blue.buildUnit(UnitType.Warship, at(20));
    const boats = [60, 70].map((x) => blue.buildUnit(UnitType.TransportShip, at(x)));
    const warship = launch(at(40));
    // A warship handles one target per tick. The boats take the first two ticks, and since shots
    // at them don't restart the pause between attacks, the third tick turns to the enemy warship.
    tick(3);
    expect(players.red.units(UnitType.Shell).length).toBe(2);
    expect(warship.targetUnit()).toBe(enemy);
    tick(30);
    expect(boats.map((boat) => boat.isActive())).toEqual([false, false]);
    expect(enemy.health()).toBeLessThan(1000);
    // Two hits of 300 would leave exactly 400.
    expect(enemy.health()).toBeGreaterThanOrEqual(400);
    tick(100);
    expect(enemy.isActive()).toBe(false);
    expect(enemy.destroyer()).toBe(players.red);
  });

  it("captures a trade ship when it is close enough", () => {
    const { players, tick, at, launch } = sea();
    const { red, blue } = players;
    const warship = launch(at(40));
    const prize = blue.buildUnit(UnitType.TradeShip, at(45));
    tick();
    expect(warship.targetUnit()).toBe(prize);
    while (prize.owner() === blue) tick();
    expect(prize.owner()).toBe(red);
    expect(warship.targetUnit()).toBeUndefined();
  });

  it.each<[string, (match: ReturnType<typeof sea>, ship: Unit, warship: Unit) => void]>([
    ["has just left the coast", (_, ship) => ship.setSafeFromPirates()],
    ["sails to the warship owner's port", ({ port }, ship) => ship.setTargetUnit(port)],
    [
      "sails to an ally's port",
      ({ players, at }, ship) =>
        ship.setTargetUnit(players.friend.buildUnit(UnitType.Port, at(196))),
    ],
    ["is too far from the patrol tile", ({ at }, _, warship) => warship.setPatrolTile(at(151))],
    [
      "belongs to a disconnected ally",
      ({ players }, ship) => {
        players.friend.captureUnit(ship);
        players.friend.markDisconnected(true);
      },
    ],
    ["couldn't be brought to a port", ({ port }) => port.delete()],
  ])("ignores a trade ship that %s", (_, happens) => {
    const match = sea();
    const ship = match.players.blue.buildUnit(UnitType.TradeShip, match.at(50));
    const warship = match.launch(match.at(50));
    // The first tick shows that the ship is a target before the change, so the change alone
    // explains why it is dropped afterwards.
    match.tick();
    expect(warship.targetUnit()).toBe(ship);
    happens(match, ship, warship);
    match.tick();
    expect(warship.targetUnit()).toBeUndefined();
  });
});

it("a warship ignores a trade ship on another body of water", () => {
  const { game, players, begin, tick } = testGame({
    map: drawRows(120, 40, (x) => (x < 4 || (x >= 60 && x < 76) ? "r" : "~")),
    players: { red: { gold: 10_000_000n }, blue: { gold: 10_000_000n } },
  });
  players.red.buildUnit(UnitType.Port, game.ref(3, 20));
  // The land from x 60 to 75 divides the water, so this ship is only 30 tiles from the patrol tile
  // but can't be reached.
  players.blue.buildUnit(UnitType.TradeShip, game.ref(80, 20));
  begin(new WarshipExecution({ owner: players.red, patrolTile: game.ref(50, 20) }));
  const [warship] = players.red.units(UnitType.Warship);
  tick(10);
  expect(warship.targetUnit()).toBeUndefined();
  expect(game.x(warship.tile())).toBeGreaterThan(6);
});

it("a shell lasts for a limited time after its warship is destroyed", () => {
  const { players, tick, at, launch } = sea(300);
  const warship = launch(at(40));
  const near = players.blue.buildUnit(UnitType.TransportShip, at(100));
  tick(2);
  expect(players.red.units(UnitType.Shell).length).toBe(1);
  warship.delete();
  tick(10);
  // Puts the target too far away: at 3 tiles per tick the shell covers at most 186 tiles in the 62
  // ticks of this test, so it has to expire rather than hit.
  near.move(at(280));
  tick(30);
  expect(players.red.units(UnitType.Shell).length).toBe(1);
  tick(20);
  expect(players.red.units(UnitType.Shell)).toEqual([]);
  expect(near.isActive()).toBe(true);
});
