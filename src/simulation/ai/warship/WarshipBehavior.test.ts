/*
 * Checks when a computer nation builds warships: as a first fleet, in answer to a lost ship, and
 * against too many enemy warships. `scene` makes a narrow strip of land beside open water, gives
 * red a port and plenty of gold, and fixes the random numbers. The tests change ships or fleets by
 * hand, call one method of `WarshipBehavior`, and let ticks pass before they count, because a
 * warship does not appear at once.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType, Relation, UnitType } from "../../../protocol/vocabulary";
import type { Player } from "../../model/Player";
import { constantRandom } from "../../testing/constantRandom";
import { drawRows } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { WarshipBehavior } from "./WarshipBehavior";

const { Bot, Nation } = PlayerType;
const { Easy, Medium, Hard } = Difficulty;
const { Port, TradeShip, TransportShip, Warship } = UnitType;
const gold = 10n ** 9n;

/** Red has a port in the north-west. The other players are south of it, and the sea is east. */
function scene<Name extends string>(
  others: Record<Name, TestPlayer>,
  config: Partial<GameConfig> = {},
  share = 0,
  red: TestPlayer = {},
) {
  // The caller's `red` is spread last, so that a test can override single values, such as the
  // team, and keep the other defaults.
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
  const random = constantRandom(share);
  const emojis = new EmojiBehavior(random, game, players.red);
  const behavior = new WarshipBehavior(random, game, players.red, emojis);
  const sea = game.ref(10, 10);
  const warshipsOf = (player: Player) => player.units(Warship).length;
  return { game, players, behavior, tick, sea, warshipsOf };
}

it("builds one warship near one of its ports, but no second one", () => {
  const { players, behavior, tick, warshipsOf } = scene({}, {}, 0);
  const { red } = players;
  // With random numbers of 0, it searches for water 250 tiles away, which is off the map.
  expect(behavior.maybeSpawnWarship()).toBe(false);

  const near = scene({}, {}, 0);
  let draws = 0;
  const random = constantRandom(0);
  // The first two draws are 0 and later ones 0.51, which brings the searched place back onto the
  // small map.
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
  // Starts the draws from 0 again. Now that red has a warship, the call must still fail.
  draws = 0;
  expect(lucky.maybeSpawnWarship()).toBe(false);
  tick();
  expect(warshipsOf(red)).toBe(0);
});

describe("a lost ship", () => {
  // The random number has to be below a limit set by the difficulty. On Medium 0.14 passes and
  // 0.15 does not, so the limit is 0.15. On Easy even 0, the lowest number, brings no answer.
  it.each([
    [Easy, 0, 0],
    [Medium, 0.14, 1],
    [Medium, 0.15, 0],
    [Hard, 0.49, 1],
  ])("is answered on %s with random number %d by %i warships", (difficulty, luck, expected) => {
    const { players, behavior, tick, sea, warshipsOf } = scene(
      { enemy: { land: [0, 5, 2, 2] } },
      { difficulty },
      luck,
    );
    const { red, enemy } = players;
    const boat = red.buildUnit(TransportShip, sea);
    const arrived = red.buildUnit(TransportShip, sea);
    // The first call records the ships that exist. Without it, the later calls would have nothing
    // to miss.
    behavior.trackShipsAndRetaliate();
    // This boat disappears without a destroyer, so no warship may follow.
    arrived.delete(false);
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(0);
    boat.delete(true, enemy);
    behavior.trackShipsAndRetaliate();
    // The second call must not answer the same loss again, or two warships could appear.
    behavior.trackShipsAndRetaliate();
    tick(2);
    expect(warshipsOf(red)).toBe(expected);
    expect(red.relation(enemy)).toBe(expected ? Relation.Distrustful : Relation.Neutral);
  });

  it("can also be a captured trade ship, but not a destroyed one", () => {
    const { players, behavior, tick, sea, warshipsOf } = scene({ enemy: { land: [0, 5, 2, 2] } });
    const { red, enemy } = players;
    // Both ships are recorded while they belong to red. One is then destroyed and the other
    // changes its owner, and only the change of owner is answered.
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

describe("too many enemy warships", () => {
  // Twice red's gold, so each of these ranks above red.
  const rich: TestPlayer = { type: Bot, gold: 2n * gold };

  // The limit for a single player is ten, so the eleventh warship brings an answer. Red also has
  // to be among the three richest computer players: three richer bots rule it out, while in the
  // last case the richer human is not counted and red is third.
  it.each([
    ["eleven warships are too many", Hard, 11, {}, 1],
    ["ten warships are accepted", Hard, 10, {}, 0],
    ["lower levels accept any number", Medium, 11, {}, 0],
    ["three computer players are richer than red", Hard, 11, { a: rich, b: rich, c: rich }, 0],
    [
      "two computer players and a human are richer than red",
      Hard,
      11,
      { a: rich, b: rich, c: { gold: 3n * gold } },
      1,
    ],
  ] as const)("%s", (_, difficulty, fleet, richer, expected) => {
    const others: Record<string, TestPlayer> = { pirate: { gold, land: [0, 5, 2, 2] } };
    // The index gives each richer player a row of its own, from row 10 down, clear of the pirate's
    // rows 5 and 6.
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

  it("counts the warships of a whole team in team games", () => {
    const enemies = {
      a: { team: "Blue", gold, land: [0, 5, 2, 2] },
      b: { team: "Blue", gold, land: [0, 8, 2, 2] },
    } as const;
    const config = { difficulty: Hard, gameMode: GameMode.Team, playerTeams: 2 };
    const { players, behavior, tick, sea, warshipsOf } = scene(enemies, config, 0, { team: "Red" });
    const { red, a, b } = players;
    // Even numbers go to b and odd ones to a, which makes 8 and 7. Neither exceeds the limit for
    // one player, and 15 together are still accepted.
    for (let i = 0; i < 15; i++) (i % 2 ? a : b).buildUnit(Warship, sea);
    behavior.counterWarshipInfestation();
    tick(2);
    expect(warshipsOf(red)).toBe(0);
    // The sixteenth warship exceeds the team's limit, though each player has only 8.
    a.buildUnit(Warship, sea);
    behavior.counterWarshipInfestation();
    tick(2);
    expect(warshipsOf(red)).toBe(1);
  });
});
