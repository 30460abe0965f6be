/*
 * Checks how silos reload, how launchers bring down bombs and warheads, and how a target and its
 * firing tick are chosen. Apart from the silo test, the tests build on launcherNear, which puts
 * silo, launcher and targets in row 30, so a distance is just the difference of two columns. The
 * launcher tests advance the game and let the executions act. The targeting tests instead pass
 * tick numbers by hand to their own SAMTargetingSystem, while the bombs stay at one point of their
 * trajectory.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { NukeExecution } from "../nuke/NukeExecution";
import { MissileSiloExecution } from "./MissileSiloExecution";
import { SAMLauncherExecution } from "./SAMLauncherExecution";
import { SAMTargetingSystem } from "./SAMTargetingSystem";

const gold = 100_000_000n;

/** Red is on the left. Blue is on the right and has a launcher in column `x`. */
function launcherNear(x: number) {
  const match = testGame({
    map: plains(500, 60),
    players: {
      red: { gold, land: [0, 0, 30, 60] },
      blue: { gold, land: [400, 0, 100, 60] },
      green: { land: [200, 0, 1, 1] },
    },
  });
  const { game, players, begin } = match;
  const at = (column: number) => game.ref(column, 30);
  players.red.buildUnit(UnitType.MissileSilo, at(10));
  const sam = players.blue.buildUnit(UnitType.SAMLauncher, at(x));
  begin(new SAMLauncherExecution(sam));
  return { ...match, sam, at };
}

// Two level increases and one launch leave three entries in the queue. All of them are due
// together, but they leave it one per tick: three are left after 75 ticks, two after 76 and one
// after 77.
it("a silo reloads one missile a tick, each 75 ticks after its launch", () => {
  const { game, players, begin, tick } = testGame({ map: ["r"], players: { red: { gold } } });
  const silo = players.red.buildUnit(UnitType.MissileSilo, 0);
  silo.increaseLevel();
  silo.increaseLevel();
  silo.launch();
  const launched = game.ticks();
  begin(new MissileSiloExecution(silo));
  while (game.ticks() < launched + 75) tick();
  expect(silo.missileTimerQueue().length).toBe(3);
  tick();
  expect(silo.missileTimerQueue().length).toBe(2);
  tick();
  expect(silo.missileTimerQueue().length).toBe(1);
  silo.delete();
  tick();
  expect(game.executions()).toEqual([]);
});

describe("a SAM launcher", () => {
  it("shoots a bomb down in flight, unless it belongs to an ally", () => {
    const { players, begin, tick, sam, at } = launcherNear(450);
    const { red, blue } = players;
    const strike = new NukeExecution(UnitType.AtomBomb, red, at(460));
    begin(strike);
    const { [GameUpdateType.DisplayEvent]: events } = tick(120);
    expect(strike.getNuke()?.destroyer()).toBe(blue);
    expect(strike.isActive()).toBe(false);
    // Blue's land is 100 by 60 tiles, so 6000 means that the bomb took none of it.
    expect(blue.numTilesOwned()).toBe(6000);
    expect(blue.units(UnitType.SAMMissile)).toEqual([]);
    expect(events.map(({ message }) => message)).toContain("events_display.missile_intercepted");

    // A launcher in cooldown couldn't fire anyway, so without this wait the second bomb would get
    // through for the wrong reason.
    while (sam.isInCooldown()) tick();
    red.units(UnitType.MissileSilo)[0].reloadMissile();
    const gift = new NukeExecution(UnitType.AtomBomb, red, at(490));
    begin(gift);
    tick();
    // The alliance starts while the bomb is in flight. Accepting directly matters here, since
    // AllianceRequestExecution would also delete a bomb aimed at the new ally's land.
    red.createAllianceRequest(blue)?.accept();
    tick(120);
    expect(gift.getNuke()?.reachedTarget()).toBe(true);
  });

  it.each([0, 20])("hits a bomb in flight that started after %i ticks", (wait) => {
    const { game, players, begin, tick, at } = launcherNear(450);
    const strike = new NukeExecution(UnitType.AtomBomb, players.red, at(460), wait);
    begin(strike);
    tick();
    const bomb = strike.getNuke();
    let missile = players.blue.units(UnitType.SAMMissile)[0];
    while (bomb?.isActive()) {
      tick();
      // Keeps the first missile seen. The list is empty until the launcher fires, so the lookup is
      // repeated until it finds one.
      missile ??= players.blue.units(UnitType.SAMMissile)[0];
    }
    expect(game.manhattanDist(missile.tile(), bomb?.tile() ?? 0)).toBeLessThan(12);
  });

  it("destroys all warheads that will fall near it with one missile", () => {
    const { players, tick, sam, at } = launcherNear(450);
    const { red, blue, green } = players;
    blue.createAllianceRequest(green)?.accept();
    const warhead = (x: number, owner = red) =>
      owner.buildUnit(UnitType.MIRVWarhead, at(x), { targetTile: at(x) });
    // The launcher is in column 450, so these warheads fall at most 49 tiles away. The spared one
    // in column 400 is 50 away, just outside, and green's is spared as an ally's.
    const near = [401, 450, 499].map((x) => warhead(x));
    const spared = [warhead(400), warhead(450, green)];
    const fired = tick();
    expect(near.map((unit) => unit.isActive())).toEqual([false, false, false]);
    expect(spared.map((unit) => unit.isActive())).toEqual([true, true]);
    expect(sam.missileTimerQueue().length).toBe(1);
    expect(fired[GameUpdateType.DisplayEvent].map(({ params }) => params)).toEqual([{ count: 3 }]);

    const late = warhead(450);
    // The shot at the three warheads used the launcher's only slot, so this warhead survives 75
    // ticks and is destroyed on the next one.
    tick(75);
    expect(late.isActive()).toBe(true);
    tick();
    expect(late.isActive()).toBe(false);
  });

  it("reloads only while all its slots are empty", () => {
    const { players, tick, sam, at } = launcherNear(450);
    sam.increaseLevel();
    // Clears the entry that the level increase left in the queue, so that the launcher starts with
    // two loaded slots.
    sam.reloadMissile();
    const attack = () =>
      players.red.buildUnit(UnitType.MIRVWarhead, at(450), { targetTile: at(450) });
    attack();
    // Far more than the 75 ticks of a reload pass, yet the entry stays because the second slot is
    // still loaded. Once the second attack empties that slot too, one reload follows on the next
    // tick.
    tick(200);
    expect(sam.missileTimerQueue().length).toBe(1);
    attack();
    tick();
    expect(sam.isInCooldown()).toBe(true);
    tick();
    expect(sam.missileTimerQueue().length).toBe(1);
  });

  it("frees the bomb for other launchers if its missile is lost", () => {
    const { game, players, begin, tick, sam, at } = launcherNear(450);
    const strike = new NukeExecution(UnitType.AtomBomb, players.red, at(480));
    begin(strike);
    const bomb = () => strike.getNuke();
    while (!bomb()?.targetedBySAM()) tick();
    tick(2);
    const [missile] = players.blue.units(UnitType.SAMMissile);
    missile.delete(false);
    tick();
    // The mark must go, because launchers skip bombs that are marked as targeted. This launcher
    // has just fired and can't claim the bomb again at once.
    expect(bomb()?.targetedBySAM()).toBe(false);
    sam.delete();
    tick();
    // With the launcher gone too, neither its execution nor the missile's may stay behind.
    expect(game.executions()).toEqual([strike]);
  });
});

describe("targeting", () => {
  /** The trajectory of a bomb that flies along the launcher's row, one tile per tick. */
  const flightOver = (from: number, to: number, targetable: (x: number) => boolean = () => true) =>
    Array.from({ length: to - from + 1 }, (_, i) => ({
      tile: 30 * 500 + from + i,
      targetable: targetable(from + i),
    }));

  it("chooses hydrogen bombs before atom bombs", () => {
    const { game, players, sam, at } = launcherNear(450);
    const trajectory = flightOver(440, 470);
    // The atom bomb is built first, so that being first can't explain the result. Marking each
    // chosen bomb as targeted hides it from the next call.
    const atom = players.red.buildUnit(UnitType.AtomBomb, at(440), { trajectory });
    const hydrogens = [1, 2].map(() =>
      players.red.buildUnit(UnitType.HydrogenBomb, at(440), { trajectory }),
    );
    const system = new SAMTargetingSystem(game, sam);
    for (const [tick, bomb] of [...hydrogens, atom].entries()) {
      expect(system.getSingleTarget(tick)?.unit).toBe(bomb);
      bomb.setTargetedBySAM(true);
    }
  });

  it("fires when missile and bomb will arrive together", () => {
    const { game, players, sam, at } = launcherNear(450);
    const trajectory = flightOver(300, 450);
    const bomb = players.red.buildUnit(UnitType.AtomBomb, at(300), { trajectory });
    const system = new SAMTargetingSystem(game, sam);
    // The bomb enters the range of 70 tiles after 80 ticks. A missile needs 6 ticks to that place.
    for (let tick = 0; tick < 74; tick++) expect(system.getSingleTarget(tick)).toBeNull();
    // Column 380 is 80 steps ahead and 70 tiles from the launcher. 80 - 6 = 74 is planned in the
    // first call and kept until that tick.
    expect(system.getSingleTarget(74)).toEqual({ unit: bomb, tile: at(380) });
  });

  // In the first case, the targetable columns end at 349, which is 101 tiles away and beyond the
  // range of 70. In the second, the bomb is in column 378 and reaches 380 in 2 ticks, but a
  // missile needs 6.
  it.each([
    { name: "flies by out of reach", targetable: (x: number) => x < 350 },
    { name: "falls too soon", targetable: (x: number) => x === 380, to: 385, index: 78 },
  ])("never fires at a bomb that $name", ({ targetable, to = 450, index = 0 }) => {
    const { game, players, sam, at } = launcherNear(450);
    const trajectory = flightOver(300, to, targetable);
    const bomb = players.red.buildUnit(UnitType.AtomBomb, at(300), { trajectory });
    bomb.setTrajectoryIndex(index);
    const system = new SAMTargetingSystem(game, sam);
    for (let tick = 0; tick < 150; tick++) expect(system.getSingleTarget(tick)).toBeNull();
  });

  it("calculates a bomb again after another launcher has given it up", () => {
    const { game, players, sam, at } = launcherNear(450);
    const trajectory = flightOver(300, 450, (x) => x < 360);
    const bomb = players.red.buildUnit(UnitType.AtomBomb, at(300), { trajectory });
    const system = new SAMTargetingSystem(game, sam);
    expect(system.getSingleTarget(0)).toBeNull();
    while (game.config().samRange(sam.level()) < 100) sam.increaseLevel();
    // The longer range would now reach the bomb, but the stored null still stands.
    expect(system.getSingleTarget(60)).toBeNull();
    bomb.setTargetedBySAM(true);
    // This call matters for its side effect: the bomb is out of sight while targeted, so its
    // stored null is dropped.
    expect(system.getSingleTarget(60)).toBeNull();
    bomb.setTargetedBySAM(false);
    expect(system.getSingleTarget(0)).toBeNull();
    // Only the exact planned tick yields the bomb. Its trajectory index doesn't move, so a call
    // after that tick would plan a new wait and return null.
    expect(system.getSingleTarget(39)?.unit).toBe(bomb);
  });
});
