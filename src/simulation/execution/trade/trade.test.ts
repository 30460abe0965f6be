/*
 * Tests trade from both sides: TradeShipExecution run directly between ports placed by hand, and
 * PortExecution sending ships by itself. Most cases build the strait map, run some ticks and then
 * compare gold, units or the packed motion plans. Two tests draw their own maps, one with a wall
 * that partly turns to water and one with separate seas.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { PortExecution } from "./PortExecution";
import { TradeShipExecution } from "./TradeShipExecution";
import { tradingPorts } from "./tradingPorts";

/** A sea with red's coast in the west, blue's in the east and green's in the south. */
function strait(width = 120) {
  const match = testGame({
    map: drawRows(width, 40, (x, y) => (y >= 36 ? "g" : x < 4 ? "r" : x >= width - 4 ? "b" : "~")),
    players: { red: { gold: 10_000_000n }, blue: { gold: 10_000_000n }, green: { gold: 0n } },
  });
  const { game, players } = match;
  const at = (x: number, y = 20) => game.ref(x, y);
  const home = players.red.buildUnit(UnitType.Port, at(3));
  const abroad = players.blue.buildUnit(UnitType.Port, at(width - 4));
  // The tick is needed because the ship is built in the execution's first tick, not in init.
  const send = () => {
    match.begin(new TradeShipExecution(players.red, home, abroad));
    match.tick();
    return players.red.units(UnitType.TradeShip)[0];
  };
  return { ...match, at, home, abroad, send };
}

describe("a trade ship", () => {
  it("follows its motion plan and pays both owners the full amount", () => {
    const { game, players, begin, tick, home, abroad } = strait();
    const { red, blue } = players;
    begin(new TradeShipExecution(red, home, abroad));
    const wealth = [red.gold(), blue.gold()];
    tick();
    const [ship] = red.units(UnitType.TradeShip);
    // Drained after the first move, when the plan exists. Its last entries are the tiles of the
    // route, which are compared below with the tiles really sailed.
    const plan = [...(game.drainPackedMotionPlans() ?? [])];
    const sailed = [ship.tile()];
    expect(ship.tile()).not.toBe(home.tile());

    let moves = 1;
    let events = tick();
    // While the ship keeps to its plan, its moves cause no unit updates.
    expect(events[GameUpdateType.Unit]).toEqual([]);
    while (ship.isActive()) {
      moves++;
      sailed.push(ship.tile());
      events = tick();
    }
    expect(plan.slice(-sailed.length)).toEqual(sailed);
    expect(game.drainPackedMotionPlans()).toBeNull();
    const pay = game.config().tradeShipGold(moves);
    // The ports lie at x 3 and x 116, so the shortest voyage takes 113 moves. The payment comes
    // one tick after the last move.
    expect(moves).toBeGreaterThanOrEqual(113);
    expect([red.gold() - wealth[0], blue.gold() - wealth[1]]).toEqual([pay, pay]);
    // Only the destination's owner is paid with a tile, so there is one bonus event. The first
    // message goes to blue and names red.
    expect(events[GameUpdateType.BonusEvent].map(({ tile }) => tile)).toEqual([abroad.tile()]);
    expect(events[GameUpdateType.DisplayEvent].map(({ params }) => params?.name)).toEqual([
      "red",
      "blue",
    ]);
    expect(game.stats().getPlayerStats(red)?.boats).toEqual({ trade: [1n, 1n] });
  });

  it("can't be captured right after its launch or near the coast", () => {
    const { tick, send } = strait();
    const ship = send();
    const safe: boolean[] = [];
    while (ship.isActive()) {
      // Stores only changes, so the list shows the phases of the voyage.
      if (safe.at(-1) !== ship.isSafeFromPirates()) safe.push(ship.isSafeFromPirates());
      tick();
    }
    expect(safe).toEqual([true, false, true]);
  });

  it("sails to the nearest port of the player who captured it", () => {
    const { game, players, tick, at, send } = strait();
    const { green } = players;
    const ship = send();
    green.buildUnit(UnitType.Port, at(100, 36));
    const nearest = green.buildUnit(UnitType.Port, at(20, 36));
    // After these ticks the ship is near x 24, so the port at x 20 is much closer than the one at
    // x 100.
    tick(20);
    green.captureUnit(ship);
    const before = players.red.gold();
    tick();
    expect(ship.targetUnit()).toBe(nearest);
    while (ship.isActive()) tick();
    expect(green.gold()).toBeGreaterThan(1000n);
    expect(players.red.gold()).toBe(before);
    expect(game.stats().getPlayerStats(green)?.boats).toEqual({ trade: [0n, 0n, 1n] });
  });

  it("pays its last owner, also if that is the first owner or the player who captured its port", () => {
    const retaken = strait();
    const ship = retaken.send();
    const { red, green } = retaken.players;
    green.buildUnit(UnitType.Port, retaken.at(100, 36));
    green.captureUnit(ship);
    // The execution has to see green as the owner once. Without this tick red would hold the ship
    // again before the next check, and it would not count as captured.
    retaken.tick();
    red.captureUnit(ship);
    const before = red.gold();
    retaken.tick(100);
    expect(red.gold()).toBeGreaterThan(before);

    const conquered = strait();
    const { blue } = conquered.players;
    const prize = conquered.send();
    // Taking home as well puts both ports in blue's hands, which would end an ordinary voyage. As
    // a captured ship it sails on to abroad, which blue owns already.
    for (const unit of [prize, conquered.home]) blue.captureUnit(unit);
    const wealth = blue.gold();
    conquered.tick(200);
    expect(blue.gold()).toBeGreaterThan(wealth);
  });

  // Each of these changes makes hasDestination return false in the next tick, so the ship is
  // deleted and its execution ends.
  it.each<[string, (match: ReturnType<typeof strait>) => void]>([
    ["an embargo", ({ players }) => players.blue.addEmbargo(players.red, false)],
    ["the loss of its destination", ({ abroad }) => abroad.delete()],
    ["one owner for both ports", ({ players, home }) => players.blue.captureUnit(home)],
    [
      "a captor without a port",
      ({ players }) => players.green.captureUnit(players.red.units(UnitType.TradeShip)[0]),
    ],
  ])("is deleted without pay after %s", (_, happens) => {
    const match = strait();
    const ship = match.send();
    const { red, blue, green } = match.players;
    const wealth = () => [red, blue, green].map((player) => player.gold());
    const before = wealth();
    happens(match);
    match.tick();
    expect(ship.isActive()).toBe(false);
    expect(match.game.executions()).toEqual([]);
    expect(wealth()).toEqual(before);
  });
});

it("a ship that takes a shorter route over new water gets a new motion plan", () => {
  // The wall leaves only rows 90 to 99 open, so the first route has to pass far south. Later its
  // top 60 rows become water, which opens a direct way at row 20.
  const isWall = (x: number, y: number) => x >= 56 && x < 64 && y < 90;
  const { game, players, begin, tick } = testGame({
    map: drawRows(120, 100, (x, y) => (x < 4 ? "r" : x >= 116 ? "b" : isWall(x, y) ? "." : "~")),
    players: { red: { gold: 10_000_000n }, blue: { gold: 10_000_000n } },
    config: { waterNukes: true },
  });
  const { red, blue } = players;
  const ports = [red.buildUnit(UnitType.Port, game.ref(3, 20))];
  ports.push(blue.buildUnit(UnitType.Port, game.ref(116, 20)));
  begin(new TradeShipExecution(red, ports[0], ports[1]));
  tick();
  const [ship] = red.units(UnitType.TradeShip);
  game.forEachTile((tile) => {
    if (isWall(game.x(tile), game.y(tile)) && game.y(tile) < 60) game.queueWaterConversion(tile);
  });
  let [start, path]: [number, Uint32Array] = [0, new Uint32Array()];
  let southmost = 0;
  while (ship.isActive()) {
    const plan = game.drainPackedMotionPlans();
    // A newer plan replaces the old one. Entry 5 is the tick at which it starts, and the tiles
    // follow from entry 8.
    if (plan) [start, path] = [plan[5], plan.subarray(8)];
    expect(ship.tile()).toBe(path[game.ticks() - start]);
    southmost = Math.max(southmost, game.y(ship.tile()));
    tick();
  }
  expect(southmost).toBeLessThan(80);
});

it("trade ships and captured ships never get a port on another sea as their destination", () => {
  // The strip of land spans all rows and the pond lies inside it, so the map has three separate
  // waters. Red's port is on the western one.
  const isPond = (x: number, y: number) => x >= 64 && x < 68 && y >= 16 && y < 24;
  const { game, players, begin, tick } = testGame({
    map: drawRows(120, 40, (x, y) =>
      x < 4 ? "r" : x >= 60 && x < 76 && !isPond(x, y) ? "g" : "~",
    ),
    players: { red: { gold: 10_000_000n }, green: { gold: 10_000_000n } },
  });
  const { red, green } = players;
  const home = red.buildUnit(UnitType.Port, game.ref(3, 35));
  const beyond = green.buildUnit(UnitType.Port, game.ref(75, 35));
  green.buildUnit(UnitType.Port, game.ref(63, 20));
  expect(tradingPorts(game, home)).toEqual([]);
  const near = green.buildUnit(UnitType.Port, game.ref(60, 2));
  expect(tradingPorts(game, home)).toEqual([near]);

  begin(new TradeShipExecution(red, home, near));
  tick();
  const [ship] = red.units(UnitType.TradeShip);
  ship.move(game.ref(57, 35));
  near.delete();
  const other = green.buildUnit(UnitType.Port, game.ref(60, 4));
  green.captureUnit(ship);
  // The port on the other sea is 18 tiles away and the one in reach is 34, so a choice by distance
  // alone would fail here.
  expect(game.manhattanDist(ship.tile(), beyond.tile())).toBeLessThan(20);
  tick();
  expect(ship.targetUnit()).toBe(other);
});

describe("a port", () => {
  it("sends ships regularly, but none during an embargo", () => {
    const { players, begin, tick, home } = strait();
    const { red, blue, green } = players;
    begin(new PortExecution(home));
    const sent = new Set<number>();
    const trade = (ticks: number) => {
      for (let i = 0; i < ticks; i++) {
        tick();
        for (const ship of red.units(UnitType.TradeShip)) sent.add(ship.id());
      }
      return sent.size;
    };
    const ships = trade(3000);
    expect(ships).toBeGreaterThan(15);
    expect(ships).toBeLessThan(150);
    red.addEmbargo(blue, false);
    // This tick removes the ships already under way, which would otherwise be counted again after
    // the clear.
    tick();
    sent.clear();
    expect(trade(1000)).toBe(0);
    expect(green.gold()).toBe(0n);
  });

  it("has a chance for each of its levels", () => {
    const { players, begin, tick, home } = strait();
    // Raises the level from 1 to 600, so that a success is almost certain. The first success ends
    // the draws, so one check still sends a single ship.
    for (let level = 1; level < 600; level++) home.increaseLevel();
    begin(new PortExecution(home));
    tick(12);
    expect(players.red.units(UnitType.TradeShip).length).toBe(1);
  });

  it("prefers large ports, allies' ports and the nearest ports outside the short range", () => {
    const { game, players, at, home, abroad } = strait(720);
    const { red, blue, green } = players;
    const near = green.buildUnit(UnitType.Port, at(200, 36));
    near.increaseLevel();
    const far = [400, 450, 500, 550].map((x) => green.buildUnit(UnitType.Port, at(x, 36)));
    red.createAllianceRequest(blue)?.accept();
    const weights = new Map<number, number>();
    for (const port of tradingPorts(game, home)) {
      weights.set(port.id(), (weights.get(port.id()) ?? 0) + 1);
    }
    // near is 213 tiles away, inside the short range, so its weight is just its level of 2. The
    // others have level 1: the first three far ports gain 1 for being among the nearest, the
    // fourth gains nothing, and abroad gains 1 as an ally's port.
    expect([...weights]).toEqual([
      [near.id(), 2],
      [far[0].id(), 2],
      [far[1].id(), 2],
      [far[2].id(), 2],
      [far[3].id(), 1],
      [abroad.id(), 2],
    ]);
  });

  it("becomes a train station once a factory is in range", () => {
    const { players, begin, tick, at, home } = strait();
    begin(new PortExecution(home));
    tick(5);
    expect(home.hasTrainStation()).toBe(false);
    // The new factory changes the trade counter, so the port searches again although its last
    // search failed.
    players.green.buildUnit(UnitType.Factory, at(90, 36));
    tick();
    expect(home.hasTrainStation()).toBe(true);
  });
});
