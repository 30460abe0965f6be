/*
 * Checks which targets a computer player picks and how many troops it sends. `scene` sets up a
 * small map with Red and its opponents. A call of the behaviour only places orders, so `campaigns`
 * runs a tick before it reads the attacks and boats that came of them. The tests change troops,
 * relations or marks until a single reason for an attack remains, and mostly fix the random
 * numbers so that only this change can explain the result.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType, UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { TileSet } from "../../board/TileSet";
import type { Player } from "../../model/Player";
import { constantRandom } from "../../testing/constantRandom";
import { drawRows } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { AllianceBehavior } from "../diplomacy/AllianceBehavior";
import { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { AttackBehavior } from "./AttackBehavior";
import { findRandomBoatTarget } from "./boatTargets";

const { Bot, Nation, Human } = PlayerType;
const { Easy, Medium, Hard, Impossible } = Difficulty;

/**
 * Expected amounts in several tests depend on these 80,000 troops, such as the 16,000 on a boat,
 * which are a fifth of them.
 */
const self: TestPlayer = { type: Nation, troops: 80_000 };

interface Scene<Name extends string> {
  /**
   * Each letter is a tile owned by the player whose name starts with it. A `.` is unowned land and
   * `~` is water.
   */
  map: readonly string[];
  others: Record<Name, TestPlayer>;
  config?: Partial<GameConfig>;
  random?: SeededRandom;
  red?: TestPlayer;
}

/** Red is the computer player. With the default `random`, hardly any random choice succeeds. */
function scene<Name extends string>(setting: Scene<Name>) {
  const { map, others, config, random = constantRandom(0.99), red: own = self } = setting;
  const wanted: Record<string, TestPlayer> = { red: own, ...others };
  const { game, players, tick } = testGame({ map, players: wanted, config });
  const red = players.red;
  const emojis = new EmojiBehavior(random, game, red);
  const alliances = new AllianceBehavior(random, game, red, emojis);
  const ratios = { trigger: 0.5, reserve: 0.3, expand: 0.1 };
  const behavior = new AttackBehavior(random, game, red, ratios, alliances, emojis);
  // The troops above a given share of the maximum. With a maximum of 100,000 and a ratio of 0.1,
  // 80,000 troops would leave 70,000. Must be read before the tick that sends the attack, which
  // lowers `red.troops()`.
  const spare = (ratio: number) => Math.floor(red.troops() - ratio * game.config().maxTroops(red));

  /** Runs a tick. Returns the troops of red's attacks and boats, by their target. */
  const campaigns = () => {
    tick();
    const found: Record<string, number> = {};
    for (const attack of red.outgoingAttacks()) {
      // Unowned land has no id. Two attacks on one target would share a key, and only the later
      // one would show.
      found[attack.target().id() ?? "free land"] = Math.floor(attack.troops());
    }
    for (const boat of red.units(UnitType.TransportShip)) {
      const goal = game.owner(boat.targetTile() ?? 0);
      found[`boat to ${goal.id()}`] = Math.floor(boat.troops());
    }
    return found;
  };
  return { game, players, red, behavior, campaigns, spare, tick };
}

function ally(a: Player, b: Player): void {
  // If no request comes about, no alliance does either, and no error is raised here.
  a.createAllianceRequest(b)?.accept();
}

it("takes unowned land first, and keeps few troops at home", () => {
  const { behavior, campaigns, spare } = scene({
    map: ["rrr...", "bbb..."],
    others: { blue: { troops: 10 } },
  });
  const expected = spare(0.1);
  behavior.maybeAttack();
  expect(campaigns()).toEqual({ "free land": expected });
});

describe("the order of a nation's targets", () => {
  // Red touches all four nations and the one free tile, so distance rules out none of them.
  const map = ["hhhrrr.", "tttrrr~", "aaarrrw"];
  const others = {
    hostile: { type: Nation, troops: 50_000 },
    traitor: { type: Nation, troops: 55_000 },
    attacker: { type: Nation, troops: 900_000 },
    weak: { type: Nation, troops: 1_000 },
  };

  // Each list is a ranking, from the first choice to the last. Traitor is missing on Easy, where
  // being a traitor is no reason for an attack that this test expects.
  it.each([
    [Easy, ["free land", "attacker", "hostile", "weak"]],
    [Medium, ["free land", "attacker", "hostile", "traitor", "weak"]],
    [Hard, ["attacker", "free land", "traitor", "hostile", "weak"]],
    [Impossible, ["attacker", "weak", "traitor", "free land", "hostile"]],
  ])("on %s", (difficulty, order) => {
    // Removes one more reason to attack in each round.
    for (let gone = 0; gone < order.length; gone++) {
      // On Hard with `gone` at 2, the traitor, the hostile and the weak nation are left. The free
      // tile is then taken and nobody attacks red, so the traitor must be chosen.
      const left = order.slice(gone);
      const { game, players, red, behavior, campaigns } = scene({
        map,
        others,
        config: { difficulty },
      });
      const { hostile, traitor, attacker, weak } = players;
      // Tile 6 is the `.` at the end of the first row. Once it is no longer a reason, Hostile owns
      // it, and there is no unowned land left.
      if (left.includes("free land")) game.setFallout(6, true);
      else hostile.conquer(6);
      // With 900,000 troops this nation is far stronger than red, so only its own attack makes it
      // a target.
      if (left.includes("attacker")) attacker.createAttack(red, 5_000, null, new TileSet());
      if (left.includes("traitor")) traitor.markTraitor();
      if (left.includes("hostile")) red.updateRelation(hostile, -100);
      // More troops than red has, so that it no longer counts as weak.
      if (!left.includes("weak")) weak.setTroops(900_000);
      behavior.maybeAttack();
      // One turn starts one campaign here, even though several reasons may hold at once.
      expect(Object.keys(campaigns())).toEqual([left[0]]);
    }
  });
});

interface Spare {
  /**
   * What red can send when it keeps only the `expand` share of 0.1 at home.
   */
  rest: number;
  /**
   * The smaller amount that is left above the `reserve` share of 0.3.
   */
  aboveReserve: number;
}

describe("neighbouring bots", () => {
  const map = ["bbbrrrddd", "sssrrrddd"];
  const others = {
    bot: { type: Bot, troops: 2_000 },
    dense: { type: Bot, troops: 18_000 },
    structured: { type: Bot, troops: 15_000 },
  };

  // The fixed amounts are four times the troops of the bot: 4 * 15,000 = 60,000 and 4 * 2,000 =
  // 8,000. In the other rows, red sends all that it can spare at the given share.
  it.each([
    // The bot with a structure comes first. The difficulty limits the number of attacks at once.
    [Easy, 80_000, ({ rest }: Spare) => ({ structured: rest })],
    [Medium, 110_000, () => ({ structured: 60_000 })],
    [Hard, 110_000, () => ({ structured: 60_000, bot: 8_000 })],
    // Too few troops to beat the bot with the structure, so it isn't attacked.
    [Hard, 38_000, ({ aboveReserve }: Spare) => ({ bot: aboveReserve })],
  ] as const)("are attacked on %s with %i troops", (difficulty, troops, expected) => {
    const red = { type: Nation, troops };
    const { players, behavior, campaigns, spare } = scene({
      map,
      others,
      config: { difficulty },
      red,
    });
    // Tile 9 is the first of the second row, on the land of the bot named `structured`.
    players.structured.buildUnit(UnitType.City, 9);
    const available = { rest: spare(0.1), aboveReserve: spare(0.3) };
    behavior.maybeAttack();
    expect(campaigns()).toEqual(expected(available));
  });
});

it("ends its turn when it spares a human", () => {
  const { players, red, behavior, campaigns } = scene({
    map: ["hhhrrrwww"],
    others: { human: { type: Human, troops: 40_000 }, weak: { type: Nation, troops: 1_000 } },
    random: constantRandom(0.2),
  });
  // Makes the human the preferred target. Weak has only 1,000 troops and would be easy to beat, so
  // an empty result shows that the turn ended instead of moving on to it.
  red.updateRelation(players.human, -100);
  behavior.maybeAttack();
  expect(campaigns()).toEqual({});
  // The random numbers stay the same, so the mark alone decides that the human is no longer
  // spared.
  players.human.markTraitor();
  behavior.maybeAttack();
  expect(Object.keys(campaigns())).toEqual(["human"]);
});

it("attacks an ally who is disconnected", () => {
  const { players, red, behavior, campaigns } = scene({
    map: ["ooorrr"],
    others: { other: { type: Human, troops: 70_000 } },
  });
  ally(red, players.other);
  behavior.maybeAttack();
  expect(campaigns()).toEqual({});
  // The alliance still stands. Losing the connection is all that changes between the two turns.
  players.other.markDisconnected(true);
  behavior.maybeAttack();
  expect(Object.keys(campaigns())).toEqual(["other"]);
});

it("attacks targets that friendly allies have marked", () => {
  const { players, red, behavior, campaigns } = scene({
    map: ["ooorrrttt"],
    others: { other: { type: Human, troops: 70_000 }, target: { type: Nation, troops: 79_000 } },
  });
  ally(red, players.other);
  players.other.target(players.target);
  // Raises the ally to friendly, as the test requires. Target gets a slightly positive relation
  // and more troops than red, so neither hatred nor weakness explains the attack, only the ally's
  // mark.
  red.updateRelation(players.other, 60);
  red.updateRelation(players.target, 10);
  players.target.setTroops(200_000);
  behavior.maybeAttack();
  expect(Object.keys(campaigns())).toEqual(["target"]);
  behavior.maybeAttack();
  expect(red.outgoingAttacks()).toHaveLength(1);
});

it("donates troops to the fighting team mate with the fewest troops", () => {
  const { game, players, red, behavior, spare, tick } = scene({
    map: ["rrraaabbbccc"],
    others: {
      a: { type: Human, team: "Red", troops: 20_000 },
      b: { type: Human, team: "Red", troops: 10_000 },
      c: { type: Human, team: "Red", troops: 1_000 },
    },
    config: { gameMode: GameMode.Team, playerTeams: 2, difficulty: Impossible },
    red: { ...self, team: "Red" },
  });
  const { a, b, c } = players;
  // Only A and B fight. C has the fewest troops of all but must get nothing, so the donation goes
  // to B with its 10,000.
  for (const fighter of [a, b]) fighter.createAttack(game.terraNullius(), 1, null, new TileSet());
  // A donation respects the reserve of 0.3, not the 0.1 that applies to free land.
  const expected = spare(0.3);
  behavior.maybeAttack();
  tick(2);
  // Exact amounts for all three show that the donation isn't split.
  expect([a, b, c].map((mate) => mate.troops())).toEqual([20_000, 10_000 + expected, 1_000]);
  expect(red.troops()).toBe(80_000 - expected);
});

describe("across the water", () => {
  // Gives each letter 12 columns: 4 of water, then 8 of land in rows 2 to 5. The third letter, red
  // in both maps, gets columns 28 to 35.
  const islands = (letters: string) =>
    drawRows(60, 8, (x, y) => (y < 2 || y > 5 || x % 12 < 4 ? "~" : letters[Math.floor(x / 12)]));

  // Strong and Weak are both 4 columns of water away from red, but only Weak has fewer troops. Far
  // and Next are just as beatable, but lie behind them.
  it("attacks the nearest weaker player if it is alone on its island", () => {
    const { behavior, campaigns } = scene({
      map: islands("fsrwn"),
      others: {
        far: { type: Nation, troops: 5 },
        strong: { type: Nation, troops: 900_000 },
        weak: { type: Nation, troops: 10 },
        next: { type: Nation, troops: 10 },
      },
    });
    behavior.maybeAttack();
    expect(campaigns()).toEqual({ "boat to weak": 16_000 });
  });

  it("chooses random landing tiles only on land of weaker players", () => {
    const { game, players, red } = scene({
      map: islands("bsreh"),
      others: {
        bot: { type: Bot, troops: 5 },
        strong: { type: Nation, troops: 900_000 },
        enemy: { type: Nation, troops: 10 },
        human: { type: Human, troops: 10 },
      },
    });
    // Needs changing numbers, since a constant generator would keep choosing the same tile. The
    // fixed seed makes the outcome repeatable.
    const random = new SeededRandom(7);
    const landings = (botsOnly: boolean) => {
      const shore = [...red.borderTiles()][0];
      const owners = new Set<string | null>();
      // A single draw may find no tile. A hundred of them, collected in a set, give each possible
      // owner a good chance to appear.
      for (let i = 0; i < 100; i++) {
        const tile = findRandomBoatTarget(game, red, random, shore, [players.enemy], botsOnly);
        if (tile !== null) owners.add(game.owner(tile).id());
      }
      return owners;
    };
    expect(landings(true)).toEqual(new Set(["bot"]));
    // Enemy is weak and near, yet absent, because it was passed in the list of players to leave
    // out. Strong is absent because of its troops.
    expect(landings(false)).toEqual(new Set(["bot", "human"]));
  });
});

it("a bot attacks its attacker first, then traitors, then any player", () => {
  const { players, red, behavior, campaigns } = scene({
    map: ["aaarrrttt"],
    others: { attacker: { type: Bot, troops: 90_000 }, traitor: { type: Human, troops: 90_000 } },
    red: { type: Bot, troops: 30_000 },
    random: constantRandom(0),
  });
  // Kept in a variable so that the reason for striking back can be removed below.
  const attack = players.attacker.createAttack(red, 10, null, new TileSet());
  behavior.attackRandomTarget(red.neighbors());
  expect(Object.keys(campaigns())).toEqual(["attacker"]);
  attack.delete();
  players.traitor.markTraitor();
  // Makes up for the troops that the first attack took, so the second choice starts from the same
  // strength.
  red.setTroops(30_000);
  behavior.attackRandomTarget(red.neighbors());
  // The attack on the first target is still under way, so the traitor is the new entry.
  expect(Object.keys(campaigns())).toEqual(["attacker", "traitor"]);
});
