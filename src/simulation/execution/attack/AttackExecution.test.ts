/*
 * Plays out attacks on small maps, from the order to the return of the troops. Most tests build a
 * game from a drawn map or rectangles of land, start executions with `begin`, and run the game
 * with `tick`, whose result holds the updates. The checks compare troops at home, troops in the
 * attack and tiles owned, so that none appear or vanish unnoticed. The groups cover running
 * attacks, refused orders and retreats.
 */
import { describe, expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { MessageType, PlayerType, Relation } from "../../../protocol/vocabulary";
import { plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { PlayerExecution } from "../player/PlayerExecution";
import { AttackExecution } from "./AttackExecution";
import { RetreatExecution } from "./RetreatExecution";

// Refused orders write to the console, which would clutter the test output.
vi.spyOn(console, "warn").mockImplementation(() => {});
vi.spyOn(console, "error").mockImplementation(() => {});

/** Two neighbours with 600 tiles each. */
function neighbours(troops = 50_000) {
  return testGame({
    map: plains(60, 20),
    players: {
      red: { troops, land: [0, 0, 30, 20] },
      blue: { troops, land: [30, 0, 30, 20] },
    },
  });
}

describe("an attack", () => {
  it("takes tiles from a player until its troops are lost", () => {
    const { players, begin, tick } = neighbours();
    const { red, blue } = players;
    begin(new AttackExecution(5000, red, blue.id()));
    const [attack] = red.outgoingAttacks();
    // The 5000 leave red at the start. The border is 20 because the two players touch along the
    // full height of the map.
    expect([red.troops(), attack.troops(), attack.borderSize()]).toEqual([45_000, 5000, 20]);

    let land = 600;
    while (attack.isActive()) {
      const before = attack.troops();
      tick();
      // A tick that gains land must cost troops; a tick without gains may leave them unchanged.
      if (red.numTilesOwned() > land) expect(attack.troops()).toBeLessThan(before);
      land = red.numTilesOwned();
    }
    expect(land).toBeGreaterThan(610);
    expect(land + blue.numTilesOwned()).toBe(1200);
    // The attack ends with less than one soldier, so nothing comes home.
    expect(red.troops()).toBe(45_000);
    expect(blue.troops()).toBeLessThan(50_000);
  });

  it("takes unowned land, enclosed tiles first, and returns its troops when no land is left", () => {
    const { game, players, begin, tick } = testGame({
      map: ["....~.", ".rr^~.", ".r.^~.", ".rr^~.", "....~."],
      players: { red: { troops: 10_000 } },
    });
    const { red } = players;
    begin(new AttackExecution(1000, red, null));
    tick();
    // The tile at (2, 2) has red on three sides, so it falls in the first tick, before the
    // mountain tile beside it.
    expect(game.ownerID(game.ref(2, 2))).toBe(red.smallID());
    expect(game.ownerID(game.ref(3, 2))).toBe(0);
    tick(60);
    // Red starts with 5 tiles and takes the 15 others left of the water: 12 plains and 3 mountain
    // tiles. The last column can't be reached over land.
    expect(red.numTilesOwned()).toBe(20);
    expect(red.outgoingAttacks()).toEqual([]);
    // A plains tile costs 80 / 5 troops, a mountain tile 120 / 5.
    expect(red.troops()).toBe(10_000 - 12 * 16 - 3 * 24);
  });

  it("is not slowed down by a border of only one tile", () => {
    const { players, begin, tick } = testGame({
      map: [`r${".".repeat(300)}`],
      players: { red: { troops: 1e6 } },
    });
    begin(new AttackExecution(1e5, players.red, null));
    tick(100);
    // More than one tile per tick on average, so a tile taken in a tick must open the next one
    // within the same tick.
    expect(players.red.numTilesOwned()).toBeGreaterThan(150);
  });

  it("gets exactly the troops that its owner loses", () => {
    const { players, begin } = neighbours();
    const { red, blue } = players;
    begin(...[1, 2, 3].map(() => new AttackExecution(1.9999, red, blue.id())));
    // Each order takes one whole soldier, not 1.9999. The three orders merge into one attack of 3,
    // and red keeps 50,000 - 3.
    expect([red.outgoingAttacks()[0].troops(), red.troops()]).toEqual([3, 49_997]);
  });

  // Blue's attack starts second and does the comparing. `undefined` means that the attack is gone.
  // With equal troops the later attack remains, with 0 troops, until its next tick.
  it.each([
    { first: 3000, second: 1000, redLeft: 2000, blueLeft: undefined },
    { first: 1000, second: 3000, redLeft: undefined, blueLeft: 2000 },
    { first: 1000, second: 1000, redLeft: undefined, blueLeft: 0 },
  ])("with $first troops and an opposite one with $second cancel out", (clash) => {
    const { players, begin } = neighbours();
    const { red, blue } = players;
    begin(
      new AttackExecution(clash.first, red, blue.id()),
      new AttackExecution(clash.second, blue, red.id()),
    );
    expect(red.outgoingAttacks()[0]?.troops()).toBe(clash.redLeft);
    expect(blue.outgoingAttacks()[0]?.troops()).toBe(clash.blueLeft);
  });

  it("along the border absorbs all others on the same target, an attack from a boat absorbs none", () => {
    const { game, players, begin } = neighbours();
    const { red, blue } = players;
    // The `false` marks troops that are not at home any more, so a landing doesn't reduce red's
    // troops.
    const landing = () => new AttackExecution(500, red, blue.id(), game.ref(29, 3), false);
    const troops = () => red.outgoingAttacks().map((attack) => attack.troops());
    begin(new AttackExecution(1000, red, blue.id()), landing());
    expect(troops()).toEqual([1000, 500]);
    begin(new AttackExecution(300, red, blue.id()));
    expect(troops()[0]).toBeGreaterThan(1000);
    // The third attack takes over the troops of the border attack and of the landing, and both of
    // those are deleted.
    expect(troops()).toHaveLength(1);
  });

  it("ends when neither side has troops", () => {
    const { players, begin, tick } = neighbours(0);
    // Null lets the rules choose the number, but it is capped at the 0 troops at home, so the
    // order is refused.
    begin(new AttackExecution(null, players.red, "blue"));
    tick();
    expect(players.red.outgoingAttacks()).toEqual([]);
    expect(players.red.numTilesOwned()).toBe(600);
  });

  it("skips tiles that have become water", () => {
    const { game, players, begin, tick } = testGame({
      map: ["r....."],
      players: { red: { troops: 1000 } },
    });
    begin(new AttackExecution(500, players.red, null));
    // The tile is already on the front when it becomes water. The front then has nothing to offer,
    // and all 500 troops return.
    game.map().setWater(1);
    tick(5);
    expect(players.red.numTilesOwned()).toBe(1);
    expect(players.red.troops()).toBe(1000);
  });

  it("divides the land of a beaten player", () => {
    const { players, begin, tick } = testGame({
      map: ["rrrrbbb", "rrrrbbb", "~~~~~~~", "gb~ab~b"],
      players: {
        red: { troops: 50_000 },
        blue: { gold: 70n, type: PlayerType.Bot },
        green: {},
        ally: {},
      },
    });
    const { red, blue, green, ally } = players;
    blue.createAllianceRequest(ally)?.accept();
    begin(new AttackExecution(10_000, red, blue.id()));
    const conquests = tick()[GameUpdateType.ConquestEvent];
    expect(conquests[0]).toMatchObject({ conquerorId: "red", gold: 70n });
    const land = [red, green, ally, blue].map((player) => player.numTilesOwned());
    // Red takes the 6 connected tiles in one tick, 8 + 6 = 14. Of the 3 tiles below the water,
    // green gets the one beside it. Blue keeps the tile beside its ally and the one with no
    // neighbour.
    expect(land).toEqual([14, 2, 1, 2]);
  });
});

describe("the start of an attack", () => {
  it.each([
    { why: "against the attacker", target: "red", troops: 100 },
    { why: "against an ally", target: "ally", troops: 100 },
    { why: "against an unknown player", target: "nobody", troops: 100 },
    { why: "with NaN troops", target: "blue", troops: Number.NaN },
    { why: "with negative troops", target: "blue", troops: -5 },
    { why: "with less than one soldier", target: "blue", troops: 0.9999 },
    { why: "against a player out of reach", target: "green", troops: 100 },
    { why: "against land out of reach", target: null, troops: 100 },
  ])("is refused $why, and causes no embargo", ({ target, troops }) => {
    const { players, begin } = testGame({
      map: ["aaarrrbbb~ggg."],
      players: { red: { troops: 1000 }, blue: {}, ally: {}, green: {} },
    });
    const { red, blue, ally, green } = players;
    red.createAllianceRequest(ally)?.accept();
    const attack = new AttackExecution(troops, red, target);
    begin(attack);
    // The troops never left home, so a refusal must neither take nor add any.
    expect([attack.isActive(), red.troops(), red.outgoingAttacks()]).toEqual([false, 1000, []]);
    expect([blue, green].flatMap((other) => other.getEmbargoes())).toEqual([]);
  });

  it("during spawn immunity is refused, returns troops from boats, and still ends trade", () => {
    const { players, begin, tick } = testGame({
      map: ["rrrbbb"],
      players: { red: { troops: 1000 }, blue: {} },
      fromSpawnPhase: true,
    });
    const { red, blue } = players;
    tick(102);
    blue.createAllianceRequest(red);
    begin(new AttackExecution(200, red, blue.id()), new AttackExecution(70, red, "blue", 2, false));
    // The first order took nothing yet, so only the 70 troops from the boat are added.
    expect(red.troops()).toBe(1070);
    expect(blue.getEmbargoes().map((embargo) => embargo.isTemporary)).toEqual([true]);
    expect(red.incomingAllianceRequests()).toEqual([]);
    // The relation drops only when an attack really starts, as the second order below shows.
    expect(blue.relation(red)).toBe(Relation.Neutral);

    tick(50);
    begin(new AttackExecution(200, red, blue.id()));
    expect(blue.relation(red)).toBe(Relation.Hostile);
  });
});

describe("a retreat", () => {
  it("stops the attack at once and returns three quarters of the troops from a player's land", () => {
    const { players, begin, tick } = neighbours();
    const { red, blue } = players;
    begin(new AttackExecution(20_000, red, blue.id()));
    const [attack] = red.outgoingAttacks();
    begin(new RetreatExecution(red, attack.id()));
    tick(2);
    const left = attack.troops();
    const land = red.numTilesOwned();
    expect(attack.retreating()).toBe(true);
    tick(18);
    // Between the order and the return, the attack neither fights nor gains land: home stays at
    // 50,000 - 20,000.
    expect([attack.troops(), red.numTilesOwned(), red.troops()]).toEqual([left, land, 30_000]);

    const updates = tick();
    // The lost quarter is also what the message reports to red.
    expect(red.troops()).toBe(30_000 + Math.floor(left * 0.75));
    expect(red.outgoingAttacks()).toEqual([]);
    expect(updates[GameUpdateType.DisplayEvent]).toMatchObject([
      { messageType: MessageType.ATTACK_CANCELLED, playerID: red.smallID() },
    ]);
  });

  it("never reduces the troops at home if they are at the maximum", () => {
    const { game, players, begin, tick } = neighbours();
    const { red, blue } = players;
    // The only test here with a `PlayerExecution`, which takes part in what happens to red's
    // troops at the maximum.
    begin(new PlayerExecution(red), new AttackExecution(20_000, red, blue.id()));
    begin(new RetreatExecution(red, red.outgoingAttacks()[0].id()));
    const cap = Math.floor(game.config().maxTroops(red));
    red.setTroops(cap);
    tick(22);
    expect(red.outgoingAttacks()).toEqual([]);
    expect(red.troops()).toBeGreaterThanOrEqual(cap);
  });

  it("does not return troops that another attack absorbed in the same tick", () => {
    const { players, begin, tick } = neighbours();
    const { red, blue } = players;
    begin(new AttackExecution(20_000, red, blue.id()));
    const [attack] = red.outgoingAttacks();
    begin(new RetreatExecution(red, attack.id()));
    tick(19);
    begin(new AttackExecution(1000, red, blue.id()));
    // The old attack counts as retreated but is no longer active. Its execution must look at the
    // second fact first, or the absorbed troops would exist twice.
    expect([attack.retreated(), attack.isActive()]).toEqual([true, false]);
    tick();
    // Only the 1000 of the new order are missing from the 30,000; the absorbed troops are still in
    // the field.
    expect(red.troops()).toBe(29_000);
  });
});
