/*
 * Checks whom a computer nation bombs, when it can pay for a bomb and how it deals with SAM
 * launchers. `scene` sets up a match around red with real alliance, emoji and attack behaviors,
 * and `war` adds a loaded silo and an exact amount of gold. The first group of tests asks
 * `findBestNukeTarget` directly, while the others run `maybeSendNuke`, let two ticks pass and
 * count red's bombs. Random numbers are constant or seeded, so results repeat.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType, UnitType } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import { TileSet } from "../../board/TileSet";
import { constantRandom } from "../../testing/constantRandom";
import { plains } from "../../testing/drawnMaps";
import { type TestPlayer, testGame } from "../../testing/testGame";
import { AttackBehavior } from "../attack/AttackBehavior";
import { AllianceBehavior } from "../diplomacy/AllianceBehavior";
import { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { GoldReservations } from "../GoldReservations";
import { NukeBehavior } from "./NukeBehavior";
import { findBestNukeTarget } from "./nukeTargets";

const { Easy, Medium, Hard, Impossible } = Difficulty;
const { AtomBomb, City, HydrogenBomb, MissileSilo, SAMLauncher } = UnitType;
const { Bot, Nation } = PlayerType;

function scene(
  others: Record<string, TestPlayer>,
  config: Partial<GameConfig>,
  random = constantRandom(0.5),
) {
  // The map has 200 * 100 = 20,000 tiles, so one full row is 1 % of it and red's square of 10 by
  // 10 is 0.5 %. The land shares in the tests rest on this.
  const { game, players, tick } = testGame<string>({
    map: plains(200, 100),
    players: {
      red: { type: Nation, gold: 10n ** 9n, land: [0, 0, 10, 10], team: "Red" },
      ...others,
    },
    config,
  });
  const { red } = players;
  const emojis = new EmojiBehavior(random, game, red);
  const alliances = new AllianceBehavior(random, game, red, emojis);
  const ratios = { trigger: 0.5, reserve: 0.3, expand: 0.1 };
  const attacks = new AttackBehavior(random, game, red, ratios, alliances, emojis);
  const target = () => findBestNukeTarget(random, game, red, attacks)?.id() ?? null;
  const behavior = new NukeBehavior(random, game, red, attacks, emojis);
  return { game, players, red, tick, target, behavior };
}

describe("the player whom a nation bombs", () => {
  it("is chosen by several reasons in a fixed order", () => {
    const { players, red, target } = scene(
      {
        leader: { land: [0, 10, 200, 80] },
        hostile: { troops: 1, land: [20, 0, 60, 10] },
        ally: { land: [90, 0, 5, 5] },
        victim: { land: [100, 0, 5, 5] },
        attacker: { troops: 5000, land: [110, 0, 5, 5] },
        bot: { type: Bot, troops: 9000, land: [120, 0, 5, 5] },
      },
      { difficulty: Impossible },
    );
    const { leader, hostile, ally, victim, attacker, bot } = players;
    red.createAllianceRequest(ally)?.accept();
    red.updateRelation(ally, 100);
    ally.target(victim);
    red.updateRelation(hostile, -100);
    // The bot attacks with 1000 troops and the attacker with 10, yet the attacker is expected, so
    // the size of a bot's attack does not make it the target.
    const attack = attacker.createAttack(red, 10, null, new TileSet());
    bot.createAttack(red, 1000, null, new TileSet());

    expect(target()).toBe("attacker");
    // Without this attack the leader's 16,000 of 20,000 tiles decide, as they are more than half.
    attack.delete();
    expect(target()).toBe("leader");
    // The leader keeps 8000 tiles, or 40 %, and no longer owns half the world, so the ally's
    // target is next. The tiles are copied before `relinquish` changes what the leader owns.
    const lost = [...leader.tiles()].slice(0, 8000);
    for (const tile of lost) leader.relinquish(tile);
    expect(target()).toBe("victim");
    // The ally is no longer friendly enough for its target to count. The hostile player has one
    // soldier but 600 tiles, and it is still chosen because the troop cap is compared, not the
    // troops.
    red.updateRelation(ally, -60);
    expect(target()).toBe("hostile");
    // With no hostile player left, the leader's lead decides: 40 % - 0.5 % = 39.5 %, above the 10
    // % needed on Impossible.
    red.updateRelation(hostile, 100);
    expect(target()).toBe("leader");
  });

  // Red's own 0.5 % is subtracted from the leader's share. On Easy, 40 % gives a lead of 39.5 %,
  // just under the limit of 40 %, and 42 % gives 41.5 %, just over it.
  it.each([
    [Easy, 40, null],
    [Easy, 42, "leader"],
    [Medium, 32, "leader"],
    [Hard, 22, "leader"],
    [Hard, 20, null],
  ])("on %s, if the leader has %i %% of the land: %s", (difficulty, rows, expected) => {
    // The other player matters: with two players in the match, Hard would choose the leader as the
    // last opponent, whatever its land.
    const { target } = scene(
      { leader: { land: [0, 100 - rows, 200, rows] }, other: { land: [50, 0, 1, 1] } },
      { difficulty },
    );
    expect(target()).toBe(expected);
  });

  it("is a member of the largest other team", () => {
    const config = { gameMode: GameMode.Team, playerTeams: 3 };
    // Red is the largest team but is red's own. Blue has 100 + 200 = 300 tiles and beats Green's
    // 250, though Green's player has more land than either member of Blue. The small member comes
    // first, so that taking the first one would fail.
    const others = {
      mate: { team: "Red", land: [0, 50, 200, 50] },
      small: { team: "Blue", land: [100, 0, 10, 10] },
      large: { team: "Blue", land: [110, 0, 20, 10] },
      third: { team: "Green", land: [150, 0, 25, 10] },
    } as const;
    expect(scene(others, config, constantRandom(0)).target()).toBe("large");
    // Other random numbers choose any member of the team.
    const unsteady = new SeededRandom(1);
    // One generator runs through the 20 scenes. A new one with the same seed in each scene would
    // repeat a single result.
    const targets = Array.from({ length: 20 }, () => scene(others, config, unsteady).target());
    expect(new Set(targets)).toEqual(new Set(["large", "small"]));
  });
});

/** Blue owns most of the map. Red has a silo with five missiles, and `gold`. */
function war(
  difficulty: Difficulty,
  gold: bigint,
  random = constantRandom(0.5),
  disabledUnits: UnitType[] = [],
) {
  // The third player keeps the match above two players. With two, the nation would not save for a
  // MIRV and the assumed costs would not be used.
  const others = {
    blue: { gold: 10n ** 9n, land: [20, 1, 179, 98] },
    third: { land: [15, 0, 1, 1] },
  } as const;
  const result = scene(others, { difficulty, disabledUnits }, random);
  const { game, red, behavior, tick } = result;
  const silo = red.buildUnit(MissileSilo, game.ref(5, 5));
  while (silo.level() < 5) {
    silo.increaseLevel();
    silo.reloadMissile();
  }
  // Set after the silo is built, so that the gold is exact whatever building does to it.
  red.removeGold(red.gold() - gold);
  // The launch is only queued by `maybeSendNuke`, and the ticks let it create the bomb. The result
  // counts bombs that still exist, so it grows over several calls while they fly.
  const bombs = () => {
    behavior.maybeSendNuke();
    tick(2);
    return [...red.units(AtomBomb), ...red.units(HydrogenBomb)].length;
  };
  return { ...result, blue: result.players.blue, silo, bombs };
}

describe("a nation's bombs", () => {
  it("have a higher assumed cost after each launch, unless MIRVs are disabled", () => {
    const price = 750_000n;
    for (const [disabled, needed] of [
      [[], [100n, 150n, 225n]],
      [[UnitType.MIRV], [100n, 100n, 100n]],
    ] as const) {
      const { red, bombs } = war(Hard, 0n, new SeededRandom(1), [...disabled]);
      for (const [sent, percent] of needed.entries()) {
        red.removeGold(red.gold());
        // One gold less than needed must give no new bomb, and the one added below must give it.
        // With MIRVs enabled the limits are 750,000, then 1,125,000, then 1,687,500.
        red.addGold((price * percent) / 100n - 1n);
        expect(bombs()).toBe(sent);
        red.addGold(1n);
        expect(bombs()).toBe(sent + 1);
      }
    }
  });

  it("are not bought with reserved gold", () => {
    const { game, red, bombs } = war(Hard, 800_000n, constantRandom(0.5), [UnitType.MIRV]);
    // The reservation leaves less than the 750,000 for an atom bomb. It no longer counts at the
    // second call, so the same gold then suffices.
    game.singleton(GoldReservations).reserve(red, City);
    expect([bombs(), bombs()]).toEqual([0, 1]);
  });

  it("are always hydrogen bombs for some nations, except under heavy attack", () => {
    // A random number of 0 makes red one of the nations that wait for hydrogen bombs. Its gold
    // would pay for an atom bomb but not for a hydrogen bomb.
    const { blue, red, bombs } = war(Hard, 1_000_000n, constantRandom(0));
    blue.buildUnit(City, 10_100);
    expect(bombs()).toBe(0);
    blue.createAttack(red, 2 * red.troops(), null, new TileSet());
    expect(bombs()).toBe(1);
    expect(red.units(AtomBomb)).toHaveLength(1);
  });
});

describe("if SAM launchers protect all targets", () => {
  it("the nation fires more bombs than the launchers can shoot down", () => {
    const { game, blue, red, bombs } = war(Impossible, 2_000_000n);
    // One launcher of level 1 has one shot, so 1 + 1 + floor(2 / 5) = 2 bombs are needed, for
    // 1,500,000 gold.
    blue.buildUnit(SAMLauncher, game.ref(60, 50));
    expect(bombs()).toBe(2);
    expect(red.units(AtomBomb).map((bomb) => bomb.targetTile())).toEqual([
      game.ref(60, 50),
      game.ref(60, 50),
    ]);
  });

  it("the nation upgrades its best protected silo if it has too few missiles", () => {
    const { game, blue, red, silo, bombs } = war(Impossible, 5_000_000n);
    const launcher = blue.buildUnit(SAMLauncher, game.ref(60, 50));
    // Five shots call for 5 + 1 + floor(6 / 5) = 7 bombs, but the two silos hold 5 + 1 = 6
    // missiles. The plan therefore fails before gold is compared, which leads to the upgrade.
    while (launcher.level() < 5) launcher.increaseLevel();
    const second = red.buildUnit(MissileSilo, game.ref(9, 9));
    red.buildUnit(SAMLauncher, game.ref(0, 0));
    expect(bombs()).toBe(0);
    expect([silo.level(), second.level()]).toEqual([6, 1]);
  });
});
