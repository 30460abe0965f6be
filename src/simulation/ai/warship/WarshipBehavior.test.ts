import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType, Relation, UnitType } from "../../../protocol/vocabulary";
import type { Player } from "../../model/Player";
import { drawRows } from "../../testing/drawnMaps";
import { steadyRandom } from "../../testing/steadyRandom";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { WarshipBehavior } from "./WarshipBehavior";

const { Bot, Nation } = PlayerType;
const { Easy, Medium, Hard } = Difficulty;
const { Port, TradeShip, TransportShip, Warship } = UnitType;
const gold = 10n ** 9n;

/** Red in the north with a port, the others below it, all around a sea. */
function scene<Name extends string>(
  others: Record<Name, TestPlayer>,
  config: Partial<GameConfig> = {},
  share = 0,
  red: TestPlayer = {},
) {
  const wanted: Record<string, TestPlayer> = {
    red: { type: Nation, gold, land: [0, 0, 2, 2], ...red },
    ...others,
  };
  const { game, players, tick } = testGame({
    map: drawRows(20, 20, (x) => (x < 2 ? "." : "~")),
    players: wanted,
    config,
  });
  players.red.buildUnit(Port, game.ref(1, 0));
  const random = steadyRandom(share);
  const emojis = new EmojiBehavior(random, game, players.red);
  const behavior = new WarshipBehavior(random, game, players.red, emojis);
  const sea = game.ref(10, 10);
  const warshipsOf = (player: Player) => player.units(Warship).length;
  return { game, players, behavior, tick, sea, warshipsOf };
}

it("builds a first warship near one of its ports, and no second one", () => {
  const { players, behavior, tick, warshipsOf } = scene({}, {}, 0);
  const { red } = players;
  // Draws of 0 look for water 250 tiles away: off the map.
  expect(behavior.maybeSpawnWarship()).toBe(false);

  const near = scene({}, {}, 0);
  let draws = 0;
  const random = steadyRandom(0);
  random.next = () => (draws++ < 2 ? 0 : 0.51);
  const { game, players: all } = near;
  const lucky = new WarshipBehavior(
    random,
    game,
    all.red,
    new EmojiBehavior(random, game, all.red),
  );
  expect(lucky.maybeSpawnWarship()).toBe(true);
  near.tick(2);
  expect(warshipsOf(all.red)).toBe(1);
  draws = 0;
  expect(lucky.maybeSpawnWarship()).toBe(false);
  tick();
  expect(warshipsOf(red)).toBe(0);
});

describe("a lost ship", () => {
  it.each([
    [Easy, 0, 0],
    [Medium, 0.14, 1],
    [Medium, 0.15, 0],
    [Hard, 0.49, 1],
  ])("is avenged on %s with luck %d: %i warship", (difficulty, luck, expected) => {
    const { players, behavior, tick, sea, warshipsOf } = scene(
      { enemy: { land: [0, 5, 2, 2] } },
      { difficulty },
      luck,
    );
    const { red, enemy } = players;
    const boat = red.buildUnit(TransportShip, sea);
    const arrived = red.buildUnit(TransportShip, sea);
    behavior.trackShipsAndRetaliate();
    arrived.delete(false);
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(0);
    boat.delete(true, enemy);
    behavior.trackShipsAndRetaliate();
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(expected);
    expect(red.relation(enemy)).toBe(expected ? Relation.Distrustful : Relation.Neutral);
  });

  it("may also be a captured trade ship, but no sunk one", () => {
    const { players, behavior, tick, sea, warshipsOf } = scene({ enemy: { land: [0, 5, 2, 2] } });
    const { red, enemy } = players;
    const [sunk, captured] = [red.buildUnit(TradeShip, sea), red.buildUnit(TradeShip, sea)];
    behavior.trackShipsAndRetaliate();
    sunk.delete(true, enemy);
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(0);
    enemy.captureUnit(captured);
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(1);
  });
});

describe("a sea full of warships", () => {
  const rich: TestPlayer = { type: Bot, gold: 2n * gold };

  it.each([
    ["one more than bearable", Hard, 11, {}, 1],
    ["ten are bearable", Hard, 10, {}, 0],
    ["too easy a match", Medium, 11, {}, 0],
    ["three are richer", Hard, 11, { a: rich, b: rich, c: rich }, 0],
    ["two are richer, and a human", Hard, 11, { a: rich, b: rich, c: { gold: 3n * gold } }, 1],
  ] as const)("%s", (_, difficulty, fleet, richer, expected) => {
    const others: Record<string, TestPlayer> = { pirate: { gold, land: [0, 5, 2, 2] } };
    for (const [row, [name, player]] of Object.entries(richer).entries()) {
      others[name] = { ...player, land: [0, 10 + row, 2, 1] };
    }
    const { players, behavior, tick, sea, warshipsOf } = scene(others, { difficulty });
    players.pirate.buildUnit(Port, 100);
    for (let i = 0; i < fleet; i++) players.pirate.buildUnit(Warship, sea);
    behavior.counterWarshipInfestation();
    tick(2);
    expect(warshipsOf(players.red)).toBe(expected);
  });

  it("belongs to a whole team where there are teams", () => {
    const enemies = {
      a: { team: "Blue", gold, land: [0, 5, 2, 2] },
      b: { team: "Blue", gold, land: [0, 8, 2, 2] },
    } as const;
    const config = { difficulty: Hard, gameMode: GameMode.Team, playerTeams: 2 };
    const { players, behavior, tick, sea, warshipsOf } = scene(enemies, config, 0, { team: "Red" });
    const { red, a, b } = players;
    for (let i = 0; i < 15; i++) (i % 2 ? a : b).buildUnit(Warship, sea);
    behavior.counterWarshipInfestation();
    tick(2);
    expect(warshipsOf(red)).toBe(0);
    a.buildUnit(Warship, sea);
    behavior.counterWarshipInfestation();
    tick(2);
    expect(warshipsOf(red)).toBe(1);
  });
});
