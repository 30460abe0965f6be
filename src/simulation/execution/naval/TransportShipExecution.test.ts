/*
 * Sends boats across a strait and follows them until they land, return or disappear. `strait`
 * builds the match and adds helpers that launch a boat, read the route announced to the page and
 * wait for the end of the voyage. Tests change the world while the boat is at sea, then compare
 * red's troops with the 9000 that remain at home after the launch of 1000.
 */
import { expect, it, vi } from "vitest";
import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { BoatRetreatExecution } from "./BoatRetreatExecution";
import { TransportShipExecution } from "./TransportShipExecution";

vi.spyOn(console, "warn").mockImplementation(() => {});

/** Red is in the west and blue in the east, with twenty tiles of sea between them. */
function strait() {
  // Columns 0 to 9 are red's, 10 to 29 are sea and 30 to 39 are blue's. Green has neither land nor
  // troops and serves as a third party.
  const match = testGame({
    map: drawRows(40, 12, (x) => (x < 10 ? "r" : x < 30 ? "~" : "b")),
    players: { red: { troops: 10_000 }, blue: { troops: 10_000 }, green: { troops: 0 } },
  });
  const { game, players, tick, begin } = match;
  const launch = () => {
    // The chosen tile lies inland. The boat heads for the shore at column 30 in the same row.
    const updates = begin(new TransportShipExecution(players.red, game.ref(35, 5), 1000));
    return { boat: players.red.units(UnitType.TransportShip)[0], updates };
  };
  return {
    ...match,
    ...players,
    launch,
    /** The route of the last motion plan for the page. It starts in the next tick. */
    announcedRoute() {
      // The first number counts the plans, the sixth is the start tick and the route begins at the
      // ninth. Reading drains the plans, so the next call sees only newer ones.
      const [plans, , , , , startTick, , , ...route] = game.drainPackedMotionPlans() ?? [];
      expect([plans, startTick]).toEqual([1, game.ticks()]);
      return route;
    },
    /** Runs ticks until no boat is left. Returns the updates of the last tick. */
    arrive() {
      // The limit turns a boat that never arrives into a failure instead of an endless loop.
      for (let i = 0; i < 60; i++) {
        const updates = tick();
        if (game.unitCount(UnitType.TransportShip) === 0) return updates;
      }
      throw new Error("the boat does not arrive");
    },
  };
}

it("follows its motion plan, lands and attacks from there", () => {
  const { game, red, blue, launch, announcedRoute, tick } = strait();
  const { boat, updates } = launch();
  const landing = game.ref(30, 5);
  expect([game.x(boat.tile()), boat.targetTile(), red.troops()]).toEqual([9, landing, 9000]);
  // The page shows a tenth of the internal number, so 1000 troops read as "100".
  expect(updates[GameUpdateType.UnitIncoming]).toMatchObject([
    {
      message: "events_display.naval_invasion_inbound",
      params: { name: "red", troops: "100" },
      playerID: blue.smallID(),
    },
  ]);
  // The route includes the starting tile, so the place is compared before each tick. The tick
  // after the last place is the landing.
  for (const place of announcedRoute()) {
    expect(boat.tile()).toBe(place);
    tick();
  }
  expect([boat.isActive(), game.ownerID(landing)]).toEqual([false, red.smallID()]);
  const [attack] = red.outgoingAttacks();
  expect([attack.sourceTile(), attack.troops(), red.troops()]).toEqual([landing, 1000, 9000]);
});

it("sends no more boats than the rules allow", () => {
  const { red, launch } = strait();
  for (let i = 0; i < 3; i++) launch();
  // The fourth boat is refused and costs nothing: 10,000 - 3 * 1000 = 7000.
  expect(launch().updates[GameUpdateType.DisplayEvent]).toMatchObject([
    { message: "events_display.no_boats_available", params: { max: 3 } },
  ]);
  expect(red.troops()).toBe(7000);
});

it.each([
  { troops: -1, x: 35, why: "with negative troops" },
  { troops: Number.NaN, x: 35, why: "with NaN troops" },
  { troops: 0.9999, x: 35, why: "with less than one soldier" },
  { troops: 100, x: 5.5, why: "to an invalid tile" },
  { troops: 100, x: 2, why: "to the player's own land" },
])("refuses to sail $why", ({ troops, x }) => {
  const { red, begin } = strait();
  // `x` is passed as the tile itself, which puts it in the top row. 5.5 is thus no tile at all,
  // and 2 is red's own.
  begin(new TransportShipExecution(red, x, troops));
  expect([red.units(), red.troops()]).toEqual([[], 10_000]);
});

it("returns with three quarters of the troops after a retreat order", () => {
  const { red, launch, begin, tick, announcedRoute } = strait();
  const { boat } = launch();
  // Discards the outward plan, so that the later call reads only the way home.
  announcedRoute();
  tick(8);
  begin(new BoatRetreatExecution(red, boat.id()));
  tick(2);
  let updates: GameUpdates | null = null;
  for (const place of announcedRoute()) {
    expect(boat.tile()).toBe(place);
    updates = tick();
  }
  // A quarter of the 1000 troops is lost on return: 9000 + 750 = 9750. The message shows the lost
  // 250 as "25".
  expect([boat.isActive(), red.troops()]).toEqual([false, 9750]);
  expect(updates?.[GameUpdateType.DisplayEvent]).toMatchObject([
    { message: "events_display.attack_cancelled_retreat", params: { troops: "25" } },
  ]);
});

type Strait = ReturnType<typeof strait>;

it.each<{ when: string; atSea(match: Strait): void; home: number; lands: boolean }>([
  {
    when: "the landing tile became water",
    // A boat whose destination is water retreats by itself, with the usual loss of a quarter.
    atSea: ({ game, blue }) => {
      blue.relinquish(game.ref(30, 5));
      game.map().setWater(game.ref(30, 5));
    },
    home: 750,
    lands: false,
  },
  {
    when: "the players became allies",
    // The boat still lands and takes the tile, but all troops go home instead of attacking an
    // ally.
    atSea: ({ red, blue }) => red.createAllianceRequest(blue)?.accept(),
    home: 1000,
    lands: true,
  },
  {
    when: "a retreating boat has no coast to return to",
    // Green takes red's columns 6 to 9 and thereby the whole coast. With no shore to return to,
    // the boat is removed and its troops come back without loss.
    atSea: ({ game, red, green }) => {
      for (const tile of red.tiles()) if (game.x(tile) > 5) green.conquer(tile);
      red.units()[0].orderBoatRetreat();
    },
    home: 1000,
    lands: false,
  },
])("returns $home of 1000 troops when $when", ({ atSea, home, lands }) => {
  const match = strait();
  const { game, red, launch, tick, arrive } = match;
  launch();
  tick(5);
  atSea(match);
  arrive();
  expect(red.troops()).toBe(9000 + home);
  expect(game.ownerID(game.ref(30, 5)) === red.smallID()).toBe(lands);
  // An attack queued on landing would only start now, so the check needs this tick.
  tick();
  expect(red.outgoingAttacks()).toEqual([]);
});

it("attacks for the player who captured it, but never attacks its own owner", () => {
  const { green, launch, arrive } = strait();
  // Green has no troops of its own, so the 1000 in the attack are those from the boat.
  green.captureUnit(launch().boat);
  arrive();
  expect(green.outgoingAttacks().map((attack) => attack.troops())).toEqual([1000]);

  const attacked = strait();
  // Blue now owns both the boat and the landing tile. The troops join blue without the return
  // loss: 10,000 + 1000.
  attacked.blue.captureUnit(attacked.launch().boat);
  attacked.arrive();
  expect(attacked.blue.troops()).toBe(11_000);
});
