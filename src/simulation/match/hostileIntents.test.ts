/*
 * Plays small matches in which two clients send intents with forged values, and checks that the
 * simulation keeps running. For each intent type, one match gets the forgeries right after the
 * spawn intents and another one in the middle of a war, when there are units, an attack and an
 * alliance to refer to. The values depend on the name of the field, and ids are read from the
 * running match. An error fails the test at once, together with the intent that led to it.
 */
import { expect, it, vi } from "vitest";
import type { IntentOf, IntentType, TurnIntent } from "../../protocol/match/intents";
import { AllPlayers, UnitType } from "../../protocol/vocabulary";
import { drawRows } from "../testing/drawnMaps";
import { type TestMatch, testMatch, testStartInfo } from "../testing/testMatch";

vi.spyOn(console, "warn").mockImplementation(() => {});
vi.spyOn(console, "log").mockImplementation(() => {});

// The clients of alice and carol send all kinds of forged intents. Alice has an enemy, bob, and an
// ally, dave. In the second half of each test, carol is dead.
const map = drawRows(90, 40, (x, y) => (y < 8 || (x > 40 && x < 44) ? "~" : "."));
/**
 * The order matters: clients join in this order, and the code below unpacks `allPlayers()` as
 * carol, dave, bob, alice. Alice comes last so that her tile is the last, valid value for a tile.
 * Each x also lies in the strip of land that `matchAtWar` gives to that player.
 */
const spots = { carol: [60, 20], dave: [80, 20], bob: [10, 20], alice: [30, 20] } as const;

/** A valid intent of each type. */
const validIntents: { [Type in IntentType]: Omit<IntentOf<Type>, "type" | "clientID"> } = {
  attack: { targetID: null, troops: 100 },
  cancel_attack: { attackID: "" },
  spawn: { tile: 1500 },
  mark_disconnected: { isDisconnected: true },
  boat: { troops: 100, dst: 1500 },
  cancel_boat: { unitID: 1 },
  allianceRequest: { recipient: "" },
  allianceReject: { requestor: "" },
  breakAlliance: { recipient: "" },
  targetPlayer: { target: "" },
  emoji: { recipient: AllPlayers, emoji: 1 },
  donate_gold: { recipient: "", gold: 100 },
  donate_troops: { recipient: "", troops: 100 },
  build_unit: { unit: UnitType.City, tile: 1500 },
  upgrade_structure: { unit: UnitType.City, unitId: 1 },
  embargo: { targetID: "", action: "start" },
  embargo_all: { action: "start" },
  move_warship: { unitId: 1, tile: 1500 },
  quick_chat: { recipient: "", quickChatKey: "help.troops" },
  allianceExtension: { recipient: "" },
  delete_unit: { unitId: 1 },
  kick_player: { target: "" },
  toggle_pause: { paused: true },
  update_game_config: { config: {} },
  assume_nation: { nationId: "" },
};

/**
 * `NaN < 0` and `NaN > 0` are both false, so NaN slips through simple range checks. 2 ** 33 does
 * not fit into 32 bits, and 1e308 is finite but becomes infinite when multiplied by 10.
 */
const oddNumbers = [0, -1, 0.5, 2 ** 33, 1e308, Number.NaN, Number.POSITIVE_INFINITY];
/**
 * Plain objects inherit `__proto__` and `constructor`, so a lookup by such an id can find
 * something although no player has it.
 */
const oddTexts = ["", "nobody00", "__proto__", "constructor", AllPlayers];

/** Values to try for a field. The last one is valid. */
function valuesFor(field: string, { runner: { game } }: TestMatch): unknown[] {
  const [carol, dave, bob, alice, nation] = game.allPlayers();
  switch (field) {
    case "tile":
    case "dst":
      return [...oddNumbers, 100, ...Object.values(spots).map(([x, y]) => game.ref(x, y))];
    case "unitID":
    case "unitId":
      return [
        ...oddNumbers,
        ...[carol, dave, bob, alice].flatMap((player) => player.units()).map(idOf),
      ];
    case "troops":
    case "gold":
      return [...oddNumbers, null, 100];
    case "emoji":
      return [...oddNumbers, 1];
    case "attackID":
      return [...oddTexts, ...[bob, alice].flatMap((player) => player.outgoingAttacks()).map(idOf)];
    case "unit":
      return ["toString", ...Object.values(UnitType)];
    case "action":
      return ["toString", "stop", "start"];
    case "quickChatKey":
      return ["help.toString", "nowhere.near", "", "...", "help.troops"];
    case "isDisconnected":
    case "paused":
      return [false, true];
    case "config":
      return [{}];
    default:
      // Player ids. Bob comes last as the valid one, because he is neither of the two senders.
      return [...oddTexts, ...[carol, dave, nation, alice, bob].map(idOf)];
  }
}

const idOf = (item: { id(): number | string }) => item.id();

/** Only the values are forged: the server already refuses intents with wrong types of values. */
const forged = (...parts: object[]): TurnIntent => Object.assign({}, ...parts);

/**
 * Yields two intents for each value. For `donate_gold` with NaN gold, the first has the recipient
 * "" from `validIntents`, and the second has bob's id, so that the bad gold is also tried with a
 * real recipient. The forged field is merged last and wins.
 */
function* forgeries(match: TestMatch, type: IntentType, clientID: string): Generator<TurnIntent> {
  const fields = Object.keys(validIntents[type]);
  for (const field of fields) {
    for (const value of valuesFor(field, match)) {
      // Computed again for each value, because turns have run since the last `yield`, and units or
      // attacks may have come or gone.
      const validFields = fields.map((other) => [other, valuesFor(other, match).at(-1)]);
      yield forged({ type, clientID }, validIntents[type], { [field]: value });
      yield forged({ type, clientID }, Object.fromEntries(validFields), { [field]: value });
    }
  }
}

function sendForgeries(match: TestMatch, type: IntentType): void {
  for (const clientID of ["alice", "carol"]) {
    for (const intent of forgeries(match, type, clientID)) {
      // Sent twice in one turn, so that the second intent meets whatever the first one has
      // changed.
      match.turn(intent, intent);
      const last = match.outputs.at(-1);
      if (last && "errMsg" in last) throw new Error(`${JSON.stringify(intent)}: ${last.stack}`);
    }
  }
  for (const player of match.runner.game.allPlayers()) {
    // This also fails for NaN, infinite and fractional troops. Gold is a bigint, so its sign is
    // enough.
    expect(Number.isSafeInteger(player.troops())).toBe(true);
    expect(player.troops()).toBeGreaterThanOrEqual(0);
    expect(player.gold()).toBeGreaterThanOrEqual(0n);
  }
}

async function matchInSpawnPhase(): Promise<TestMatch> {
  const clients = Object.keys(spots);
  const match = await testMatch(map, testStartInfo(clients, { instantBuild: true, nations: 1 }));
  for (const [clientID, [x, y]] of Object.entries(spots)) {
    match.turn({ type: "spawn", clientID, tile: match.runner.game.ref(x, y) });
  }
  return match;
}

async function matchAtWar(): Promise<TestMatch> {
  const match = await matchInSpawnPhase();
  const { game } = match.runner;
  match.idle(320);
  const [carol, dave, bob, alice, nation] = game.allPlayers();
  // One country for each strip of 18 columns. The map has 90, so the index runs from 0 to 4: alice
  // at x 30 is in strip 1, next to bob in strip 0.
  const countries = [bob, alice, nation, carol, dave];
  game.forEachTile((tile) => {
    if (game.isLand(tile)) countries[Math.floor(game.x(tile) / 18)].conquer(tile);
  });
  for (const player of [alice, bob, carol, dave]) {
    player.addGold(10n ** 12n);
    player.addTroops(50_000);
    const x = game.x(player.spawnTile() ?? 0);
    // The port has y 8, the first row of land below the water, and the ships below have y 4, in
    // the water.
    for (const [type, y] of structures) player.buildUnit(type, game.ref(x, y));
    player.buildUnit(UnitType.TransportShip, game.ref(x, 4), { troops: 100 });
    player.buildUnit(UnitType.Warship, game.ref(x, 4), { patrolTile: game.ref(x, 4) });
  }
  alice.createAllianceRequest(dave);
  dave.createAllianceRequest(alice);
  bob.createAllianceRequest(alice);
  match.turn({ type: "attack", clientID: "bob", targetID: alice.id(), troops: 1000 });
  // Carol loses her last tile before the idle turns, in which the game can notice that she is
  // dead.
  for (const tile of carol.tiles()) dave.conquer(tile);
  match.idle(2);
  return match;
}

const structures = [
  [UnitType.Port, 8],
  [UnitType.City, 12],
  [UnitType.MissileSilo, 16],
  [UnitType.SAMLauncher, 20],
  [UnitType.Factory, 24],
] as const;

// The type of `validIntents` demands an entry for each intent type, so a new type does not compile
// until it is listed there and tested here.
it.each(Object.keys(validIntents) as IntentType[])(
  "no forged %s intent can stop a match",
  async (type) => {
    const early = await matchInSpawnPhase();
    sendForgeries(early, type);
    early.idle(120);
    expect(early.runner.game.ticks()).toBe(early.outputs.length);

    const late = await matchAtWar();
    sendForgeries(late, type);
    late.idle(100);
    expect(late.runner.game.ticks()).toBe(late.outputs.length);
    // Unlike the check in `sendForgeries`, this includes the idle turns, in which the effects of
    // earlier intents go on.
    expect(late.outputs.filter((output) => "errMsg" in output)).toEqual([]);
  },
);
