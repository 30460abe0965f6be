/*
 * Plays whole strikes in small matches and checks the flight, the diplomatic effects of the launch
 * and the damage of the blast. Each test builds a map, gives red a silo where one is needed,
 * begins a NukeExecution and then ticks the game. One tick launches, the waiting ticks follow, and
 * then come the flight and the blast, so the tick counts in the tests depend on that order.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { MessageType, Relation, UnitType } from "../../../protocol/vocabulary";
import { TileSet } from "../../board/TileSet";
import { drawRows, plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { NukeExecution } from "./NukeExecution";

const gold = 100_000_000n;

describe("the flight", () => {
  it("starts at the silo after the waiting time and ends at the target", () => {
    const { game, players, begin, tick } = testGame({
      map: plains(400, 60),
      players: { red: { gold, land: [0, 20, 20, 20] }, blue: { land: [360, 20, 20, 20] } },
    });
    const { red, blue } = players;
    const silo = red.buildUnit(UnitType.MissileSilo, game.ref(5, 30));
    const target = game.ref(370, 30);
    const strike = new NukeExecution(UnitType.AtomBomb, red, target, 2);
    begin(strike);
    const warning = tick()[GameUpdateType.UnitIncoming];
    const bomb = strike.getNuke();
    expect(bomb?.tile()).toBe(silo.tile());
    expect(silo.isInCooldown()).toBe(true);
    // The amount is what the silo and the bomb cost together, since both were built after red got
    // its gold.
    expect(red.gold()).toBe(gold - 1_750_000n);
    expect(warning).toEqual([
      {
        type: GameUpdateType.UnitIncoming,
        unitID: bomb?.id(),
        message: "events_display.atom_bomb_inbound",
        params: { name: "red" },
        messageType: MessageType.NUKE_INBOUND,
        playerID: blue.smallID(),
      },
    ]);

    // These are the two waiting ticks. The bomb exists but hasn't left the silo.
    tick(2);
    expect(bomb?.tile()).toBe(silo.tile());
    const reach: boolean[] = [];
    // The limit of 100 stops the test from hanging if the strike never ends.
    for (let ticks = 0; strike.isActive() && ticks < 100; ticks++) {
      tick();
      if (!bomb?.isActive()) break;
      expect(bomb.trajectory()[bomb.trajectoryIndex()].tile).toBe(bomb.tile());
      // Only changes are recorded, so a flight with the values true, true, false, false, true
      // becomes [true, false, true]: within reach near the silo, out of reach in the middle,
      // within reach near the target.
      if (reach.at(-1) !== bomb.isTargetable()) reach.push(bomb.isTargetable());
    }
    expect(reach).toEqual([true, false, true]);
    expect(bomb?.reachedTarget()).toBe(true);
    expect(game.ownerID(target)).toBe(0);
    expect(game.stats().getPlayerStats(red)?.bombs).toEqual({ abomb: [1n, 1n] });
  });

  it("ends when the bomb is shot down, and needs a silo", () => {
    const { game, players, begin, tick } = testGame({
      map: plains(200, 5),
      players: { red: { gold, land: [0, 0, 5, 5] }, blue: { land: [190, 0, 5, 5] } },
    });
    const { red, blue } = players;
    // Tile 192 is in the first row at x 192, inside blue's land.
    const refused = new NukeExecution(UnitType.AtomBomb, red, 192);
    begin(refused);
    tick();
    expect([refused.isActive(), refused.getNuke(), red.gold()]).toEqual([false, null, gold]);

    // A silo on tile 0 also shows that a falsy tile number counts as a real launch site.
    red.buildUnit(UnitType.MissileSilo, 0);
    const strike = new NukeExecution(UnitType.AtomBomb, red, 192);
    begin(strike);
    // One tick for the launch and two for the flight, so the bomb is in the air when it is
    // deleted.
    tick(3);
    strike.getNuke()?.delete(true, blue);
    // Far more ticks than the flight needs, so a blast that still came would show in the owner of
    // the target tile.
    tick(100);
    expect(strike.isActive()).toBe(false);
    expect(game.ownerID(192)).toBe(blue.smallID());
  });

  it("is skipped for a warhead, which explodes where it appears", () => {
    const { players, begin, tick } = testGame({
      map: plains(40, 40),
      players: { red: {}, blue: { land: [0, 0, 40, 40] } },
    });
    const { red, blue } = players;
    const alliance = red.createAllianceRequest(blue);
    alliance?.accept();
    // Tile 820 is (20, 20), the middle of the map. The launch and three waiting ticks make four
    // ticks without damage, and the fifth brings the blast.
    begin(new NukeExecution(UnitType.MIRVWarhead, red, 820, 3));
    expect(tick(4)[GameUpdateType.UnitIncoming]).toEqual([]);
    expect(blue.numTilesOwned()).toBe(1600);
    tick();
    expect(blue.numTilesOwned()).toBeLessThan(1600);
    // A warhead skips the alliance check at its launch, so the alliance survives even though blue
    // loses land.
    expect(red.isAlliedWith(blue)).toBe(true);
  });
});

describe("the launch", () => {
  // The first and last rows differ by a single tile, which pins down where the threshold lies. The
  // middle row has almost no land, so only the city can make it an attack.
  it.each([
    { name: "much land", tiles: 101, city: false, isAttack: true },
    { name: "a structure", tiles: 1, city: true, isAttack: true },
    { name: "little land", tiles: 100, city: false, isAttack: false },
  ])("is an attack on an ally with $name in the blast: $isAttack", ({ tiles, city, isAttack }) => {
    const { game, players, begin, tick } = testGame({
      map: plains(300, 1),
      players: { red: { gold, land: [0, 0, 1, 1] }, ally: {} },
    });
    const { red, ally } = players;
    red.buildUnit(UnitType.MissileSilo, 0);
    red.createAllianceRequest(ally)?.accept();
    for (let x = 150; x < 150 + tiles; x++) ally.conquer(x);
    if (city) ally.buildUnit(UnitType.City, 150);
    const target = game.ref(150 + Math.floor(tiles / 2), 0);
    begin(new NukeExecution(UnitType.HydrogenBomb, red, target));
    // A single tick only launches the bomb. What follows is therefore the effect of the launch and
    // not of the blast.
    tick();
    expect(red.isAlliedWith(ally)).toBe(!isAttack);
    expect(red.isTraitor()).toBe(isAttack);
    expect(ally.relation(red)).toBe(isAttack ? Relation.Hostile : Relation.Neutral);
  });

  it("rejects alliance requests between the attacker and the players it hits", () => {
    const { players, begin, tick } = testGame({
      map: drawRows(60, 10, (x) => (x < 5 ? "r" : x < 30 ? "a" : "b")),
      players: { red: { gold }, asked: {}, beggar: {} },
    });
    const { red, asked, beggar } = players;
    red.buildUnit(UnitType.MissileSilo, 0);
    red.createAllianceRequest(asked);
    beggar.createAllianceRequest(red);
    // Tile 330 is (30, 5), right on the border between the two neighbours, so the blast covers
    // land of both.
    begin(new NukeExecution(UnitType.AtomBomb, red, 330));
    const replies = tick()[GameUpdateType.AllianceRequestReply];
    // The order matters: requests that red received are rejected first, then those that red sent.
    expect(replies.map(({ request, accepted }) => [request.requestorID, accepted])).toEqual([
      [beggar.smallID(), false],
      [red.smallID(), false],
    ]);
    // Rejecting red's own request replaces the loss of relations, so asked stays neutral. The
    // request from beggar was an incoming one, which doesn't spare red the hostility.
    expect(asked.relation(red)).toBe(Relation.Neutral);
    expect(beggar.relation(red)).toBe(Relation.Hostile);
  });
});

describe("the blast", () => {
  // Prepares a strike on blue's land, with one impassable tile at (50, 45). Red owns only the far
  // corner with its silo, which a blast at (50, 50) can't reach.
  const atomBombAt = (x: number, y: number, waterNukes = false) => {
    const match = testGame({
      map: drawRows(100, 100, (x, y) => (x === 50 && y === 45 ? "#" : "b")),
      players: { red: { gold }, blue: { troops: 1_000_000 } },
      config: { waterNukes },
    });
    const { game, players, begin, tick } = match;
    const { red } = players;
    red.conquer(game.ref(99, 99));
    red.buildUnit(UnitType.MissileSilo, game.ref(99, 99));
    const target = game.ref(x, y);
    const strike = new NukeExecution(UnitType.AtomBomb, red, target);
    begin(strike);
    return {
      ...match,
      target,
      finish() {
        let updates = tick();
        // The updates of earlier ticks are dropped, so the caller gets those of the tick with the
        // blast.
        while (strike.isActive()) updates = tick();
        return updates;
      },
    };
  };

  it.each([
    {
      waterNukes: false,
      name: "leaves fallout on all land within the inner radius and on parts of the ring around it",
    },
    { waterNukes: true, name: "turns the land into water if water nukes are on" },
  ])("$name", ({ waterNukes }) => {
    const { game, target, finish } = atomBombAt(50, 50, waterNukes);
    finish();
    const isHit = (tile: number) => (waterNukes ? game.isWater(tile) : game.hasFallout(tile));
    const hits = { inside: 0, between: 0, outside: 0 };
    let owned = 0;
    game.forEachTile((tile) => {
      if (game.hasOwner(tile)) owned++;
      if (!isHit(tile)) return;
      // The limits are the squares of the radii 12 and 30.
      const distSquared = game.euclideanDistSquared(tile, target);
      hits[distSquared <= 144 ? "inside" : distSquared <= 900 ? "between" : "outside"]++;
    });
    // The disc has 441 tiles, but one of them is impassable.
    expect(hits.inside).toBe(440);
    expect(hits.outside).toBe(0);
    // The ring has 2380 tiles. Both bounds are loose, because chance decides which of them are
    // hit, but they rule out a ring that is nearly untouched or completely destroyed.
    expect(hits.between).toBeGreaterThan(400);
    expect(hits.between).toBeLessThan(2300);
    // Red's corner is still included in the owned tiles. The 1 is the impassable tile, which has
    // no owner.
    expect(owned).toBe(10_000 - 1 - hits.inside - hits.between);
    expect(game.numTilesWithFallout()).toBe(waterNukes ? 0 : hits.inside + hits.between);
  });

  it("kills the same share of troops at home, in attacks and on boats", () => {
    const { game, players, finish } = atomBombAt(50, 50);
    const { red, blue } = players;
    const attack = blue.createAttack(red, 500_000, null, new TileSet());
    const boat = blue.buildUnit(UnitType.TransportShip, 0, { troops: 300_000 });
    const before = blue.numTilesOwned();
    // Sets a known base for the ratio below, whatever the attack and the boat took from the troops
    // at home.
    blue.setTroops(1_000_000);
    finish();
    // Losing about 5/t of the troops for each tile, where t is the number of tiles still owned,
    // adds up to roughly the fifth power of the share of land kept. Keeping 90% of the land would
    // leave about 59% of the troops.
    const surviving = (blue.numTilesOwned() / before) ** 5;
    expect(surviving).toBeLessThan(0.6);
    expect(blue.troops() / 1_000_000).toBeCloseTo(surviving, 2);
    expect(attack.troops() / 500_000).toBeCloseTo(surviving, 2);
    expect(boat.troops() / 300_000).toBeCloseTo(surviving, 2);
    expect(game.stats().getPlayerStats(red)?.bombs).toEqual({ abomb: [1n, 1n] });
  });

  it("destroys all units of all players, except bombs in flight", () => {
    const { game, players, tick, finish } = atomBombAt(50, 50);
    const { red, blue } = players;
    const at = (x: number) => game.ref(x, 50);
    // Ten tiles from the target. The launcher's own units aren't spared.
    const own = red.buildUnit(UnitType.Warship, at(60));
    const site = blue.buildUnit(UnitType.City, at(79));
    site.setUnderConstruction(true);
    // At exactly 30 tiles the city is outside the blast, because the distance must be smaller than
    // the radius. The site at 29 tiles is inside. The margin for redrawing still covers this city.
    const spared = blue.buildUnit(UnitType.City, at(80));
    const other = blue.buildUnit(UnitType.AtomBomb, at(50));
    tick();
    const updates = finish()[GameUpdateType.Unit];
    expect([own, site, spared, other].map((unit) => unit.isActive())).toEqual([
      false,
      false,
      true,
      true,
    ]);
    expect(site.destroyer()).toBe(red);
    // The page must draw this city again, because the land around it has changed.
    expect(updates.map(({ id }) => id)).toContain(spared.id());
  });
});
