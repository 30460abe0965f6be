/*
 * Tests the map commands from outside: input events go into the event bus, and the intents that
 * come out are compared. `play` builds a small match, replaces the worker's answers with fixed
 * ones and collects the intents. The commands wait for the worker before most orders, so `give`
 * lets pending promises finish before a test looks at the result.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { BuildableUnit, PlayerActions } from "../../../protocol/match/workerMessages";
import { UnitType } from "../../../protocol/vocabulary";
import { openFakePage } from "../../api/testing/fakePage";
import { pageMatch } from "../../render/testing/pageMatch";
import {
  AutoUpgradeEvent,
  BoatAttackHotkeyEvent,
  GroundAttackHotkeyEvent,
  MouseMoveEvent,
  MouseUpEvent,
  TapEvent,
} from "../events/inputEvents";
import {
  SendAttackIntentEvent,
  SendBoatAttackIntentEvent,
  SendSpawnIntentEvent,
  SendUpgradeStructureIntentEvent,
} from "../events/intentEvents";
import { MapCommands } from "./MapCommands";
import type { MatchRenderer } from "./MatchPage";

// The mock keeps the warning of the boat hotkey, given when no boat can be sent, out of the test
// output.
beforeEach(() => {
  openFakePage();
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

/**
 * `spawn` is the tile where the boat would start, or false if it can't be sent. The upgrade test
 * reuses this object with another type.
 */
const boat = (spawn: number | false) => ({
  type: UnitType.TransportShip,
  canBuild: spawn,
  canUpgrade: false as const,
  cost: 0n,
  overlappingRailroads: [],
  ghostRailPaths: [],
});

/** A map of one row, where red has three cities and blue one tile. `answer` is the simulation's. */
function play(answer: Partial<PlayerActions>, { fromSpawnPhase = false } = {}) {
  // In a single row the tile number equals x, and any y other than 0 lies outside the map.
  const map = [".".repeat(200)];
  const players = { red: { troops: 1001 }, blue: {} };
  const {
    match,
    players: { red, blue },
    advance,
  } = pageMatch({ map, players, fromSpawnPhase }, "red");
  const cities: number[] = [];
  advance(() => {
    // Red owns tiles 0, 10 and 20 and blue owns 30, so a tile such as 40 belongs to nobody.
    for (const tile of [0, 10, 20]) {
      red.conquer(tile);
      cities.push(red.buildUnit(UnitType.City, tile, {}).id());
    }
    blue.conquer(30);
  });
  const { game, eventBus, transformHandler, uiState } = match;
  // By default nothing is allowed. The array in `answer` is not copied, so a test can still fill
  // it after `play` has returned, as the upgrade test does once it knows the city IDs.
  const actions = { canAttack: false, buildableUnits: [], ...answer };
  // The answer is the same for whichever tile is asked about, so differences between cases come
  // from the commands themselves.
  Object.assign(game.worker, {
    playerInteraction: async () => actions,
    playerBuildables: async () => actions.buildableUnits,
  });
  // 1001 troops times 0.3 gives the 300.3 that the cases expect, which also shows that the number
  // isn't rounded.
  uiState.attackRatio = 0.3;
  const intents: object[] = [];
  for (const intent of [
    SendAttackIntentEvent,
    SendBoatAttackIntentEvent,
    SendSpawnIntentEvent,
    SendUpgradeStructureIntentEvent,
  ]) {
    eventBus.on<object>(intent, (event) => intents.push(event));
  }
  const renderer = { transformHandler, uiState } as MatchRenderer;
  const commands = new MapCommands(game, renderer, eventBus);
  const ending = new AbortController();
  commands.listen(ending.signal);
  // Emits all events without a pause between them, then waits for `setImmediate`, which runs after
  // the promise callbacks of the handlers.
  const give = async (...events: object[]) => {
    for (const event of events) eventBus.emit(event);
    await new Promise((resolve) => setImmediate(resolve));
  };
  // These three tiles are all the land red has, so red is no longer alive afterwards.
  const lose = () =>
    advance(() => {
      for (const tile of [0, 10, 20]) blue.conquer(tile);
    });
  return { game, cities, uiState, commands, ending, intents, give, lose };
}

const attack = { canAttack: true };
/**
 * The boat starts at tile 1. Tile 100 is 99 away and within range, but tile 101 is exactly 100
 * away and already too far.
 */
const sail = { buildableUnits: [boat(1)] };

it.each<[string, Partial<PlayerActions>, object[], object[]]>([
  ["attacks a player", attack, [new MouseUpEvent(30, 0)], [{ targetID: "blue", troops: 300.3 }]],
  ["attacks unowned land", attack, [new TapEvent(40, 0)], [{ targetID: null, troops: 300.3 }]],
  ["sends a boat", sail, [new MouseUpEvent(100, 0)], [{ dst: 100, troops: 300.3 }]],
  ["sends no boat to a distant tile", sail, [new MouseUpEvent(101, 0)], []],
  ["does nothing outside the map", attack, [new MouseUpEvent(30, 1)], []],
  [
    "sends a boat to a distant tile by hotkey",
    sail,
    [new MouseMoveEvent(150, 0), new BoatAttackHotkeyEvent()],
    [{ dst: 150, troops: 300.3 }],
  ],
  [
    "attacks by hotkey",
    attack,
    [new MouseMoveEvent(30, 0), new GroundAttackHotkeyEvent()],
    [{ targetID: "blue", troops: 300.3 }],
  ],
  ["ignores hotkeys until the pointer has moved", attack, [new GroundAttackHotkeyEvent()], []],
])("%s", async (_what, answer, events, expected) => {
  const { ending, intents, give } = play(answer);
  await give(...events);
  expect(intents).toEqual(expected);
  // The same events must add no intent after the abort, which shows that the listeners are gone.
  ending.abort();
  await give(...events);
  expect(intents).toEqual(expected);
});

it("ignores a click that places a structure", async () => {
  const { uiState, intents, give } = play(attack);
  // The simulation would allow the attack here, so only the ghost structure can hold it back.
  uiState.ghostStructure = UnitType.City;
  await give(new MouseUpEvent(30, 0));
  expect(intents).toEqual([]);
});

it("knows whether the player is still in the match, even before the first order", () => {
  expect(play({}, { fromSpawnPhase: true }).commands.isPlaying()).toBe(true);
  const { commands, lose } = play({});
  expect(commands.isPlaying()).toBe(true);
  lose();
  expect(commands.isPlaying()).toBe(false);
});

it("upgrades the nearest building, or the first of two at the same distance", async () => {
  const buildableUnits: BuildableUnit[] = [];
  const { cities, intents, give } = play({ buildableUnits });
  const upgrade = (canUpgrade: number) => ({ ...boat(false), type: UnitType.City, canUpgrade });
  // From tile 15, the cities at 20 and 10 are both 5 away and the one at 0 is 15 away. The city at
  // 20 wins because it is listed before the one at 10. No unit has the ID 999, so that entry must
  // be skipped.
  buildableUnits.push(...[999, cities[0], cities[2], cities[1]].map(upgrade));
  await give(new AutoUpgradeEvent(15, 0));
  expect(intents).toEqual([{ unitId: cities[2], unitType: UnitType.City }]);
});

it("chooses a spawn only in the team's area", async () => {
  const { game, intents, give } = play({}, { fromSpawnPhase: true });
  const refused = vi.fn();
  window.addEventListener("show-message", refused);
  // The area covers x from 40 to 49, so 45 is accepted and 55 is refused with a message.
  Object.assign(game, { teamSpawnArea: () => ({ x: 40, y: 0, width: 10, height: 1 }) });
  await give(new MouseUpEvent(45, 0));
  expect(intents).toEqual([{ tile: 45 }]);
  expect(refused).not.toHaveBeenCalled();
  await give(new MouseUpEvent(55, 0));
  expect(intents).toHaveLength(1);
  expect(refused).toHaveBeenCalledOnce();
});

it("changes the spawn after a click on the player's own land, but not on others' land", async () => {
  const { intents, give } = play({}, { fromSpawnPhase: true });
  // Tile 0 is red's and tile 30 is blue's, so only the first click may give an intent.
  await give(new MouseUpEvent(0, 0), new MouseUpEvent(30, 0));
  expect(intents).toEqual([{ tile: 0 }]);
});
