/*
 * Checks what players can do and what they report about themselves: troops and gold, land, units,
 * attacks, alliances, relations, targets, emojis, donations and embargoes. Most tests start from
 * the same small match and advance it to the tick just before a limit and then to the limit
 * itself. That pins cooldowns and durations exactly, so a change of such a rule breaks the test at
 * its edge.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { AllPlayers, PlayerType, Relation, TeamName, UnitType } from "../../protocol/vocabulary";
import { TileSet } from "../board/TileSet";
import type { Player } from "../model/Player";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { relationFromValue } from "./player/Relations";

/** Red and blue are neighbours. The third player has no border with them. */
function match() {
  // Red owns tiles 0 and 1, blue 2 and 3, and the third player 6. Their small ids are 1, 2 and 3
  // in the order given here. Blue starts with nothing, so all it has later came from others.
  return testGame({
    map: ["rrbb..t"],
    players: { red: { troops: 1000, gold: 500n }, blue: { troops: 0, gold: 0n }, third: {} },
  });
}

function ally(a: Player, b: Player): void {
  // Accepts on behalf of the recipient, so the alliance holds at once. If no request was made,
  // nothing happens.
  a.createAllianceRequest(b)?.accept();
}

describe("resources", () => {
  // The added amount loses its fraction before it counts: -5.5 becomes -5 and leaves 95 of 100.
  // The result stays between 0 and the largest safe integer.
  it.each([
    [2.9, 2],
    [-5.5, 95],
    [-1000, 0],
    [Number.POSITIVE_INFINITY, Number.MAX_SAFE_INTEGER],
  ])("adding %d troops leaves %d", (added, left) => {
    const { red } = match().players;
    // Rows that take troops away start at 100, so that -1000 would go below zero without the lower
    // limit.
    red.setTroops(added < 0 ? 100 : 0);
    red.addTroops(added);
    expect(red.troops()).toBe(left);
  });

  it("can't be removed beyond what the player has", () => {
    const { red } = match().players;
    // The results are the amounts really taken. A negative or zero amount takes nothing, and
    // 5000.5 takes the 1000 that are there.
    expect([red.removeTroops(-1), red.removeTroops(0), red.removeTroops(5000.5)]).toEqual([
      0, 0, 1000,
    ]);
    expect([red.removeGold(-1n), red.removeGold(501n), red.gold()]).toEqual([0n, 500n, 0n]);
  });
});

describe("land", () => {
  it("has its neighbours in the order of the border, without water", () => {
    const { game, players } = testGame({
      map: ["~b~", "rr.", "~~~"],
      players: { red: {}, blue: {} },
    });
    // Red's tile 4 touches blue's tile 1 above and the free tile 5 on the right. The water tiles
    // around them add no neighbour, so blue has only red.
    expect(players.red.neighbors()).toEqual([players.blue, game.terraNullius()]);
    expect(players.blue.neighbors()).toEqual([players.red]);
    expect(players.red.sharesBorderWith(players.blue)).toBe(true);
    expect(() => players.red.relinquish(1)).toThrow(
      "Cannot relinquish tile not owned by this player",
    );
  });

  it("can be attacked at the border, and within 200 tiles if it has no owner", () => {
    const { players } = testGame({
      map: drawRows(210, 1, (x) => (x === 0 ? "r" : x === 209 ? "b" : ".")),
      players: { red: {}, blue: {} },
    });
    // Tile 0 is red's own. Free land can be attacked up to tile 201 but no longer at 202, and
    // blue's tile 209 is out of reach because it doesn't touch red.
    const attackable = [0, 1, 201, 202, 209].filter((tile) => players.red.canAttack(tile));
    expect(attackable).toEqual([1, 201]);
    // Tile 2 belongs to blue but lies right beside red's tile 1.
    expect(match().players.red.canAttack(2)).toBe(true);
  });
});

describe("units", () => {
  it("can be deleted while a loop runs over them", () => {
    const { red } = match().players;
    for (let i = 0; i < 4; i++) red.buildUnit(UnitType.City, 0);
    // If the player handed out its own list, each deletion would shift the rest and the loop would
    // skip cities.
    for (const city of red.units(UnitType.City)) city.delete(false);
    expect(red.units()).toEqual([]);
  });

  it("cost more for each unit that the player built and still owns", () => {
    const { game, players } = match();
    const { red, blue } = players;
    const price = () => game.unitInfo(UnitType.City).cost(game, red);
    red.addGold(10_000_000n);
    red.captureUnit(blue.buildUnit(UnitType.City, 2));
    // A captured city doesn't raise the price, because red has not built one yet.
    expect(price()).toBe(125_000n);
    const own = red.buildUnit(UnitType.City, 0);
    expect(price()).toBe(250_000n);
    own.increaseLevel();
    red.recordUnitConstructed(UnitType.City);
    // The prices fit 125,000 doubled once for each unit in the smaller of two counts, built and
    // owned. Here 2 are built and 3 owned, as the city of level 2 counts twice, which gives
    // 500,000.
    expect([red.unitCount(UnitType.City), price()]).toEqual([3, 500_000n]);
    own.delete();
    // Now 2 are built but only the captured one is owned, so the smaller count is 1 and the price
    // is 250,000.
    expect(price()).toBe(250_000n);
  });
});

describe("attacks", () => {
  it("are in the lists of attacker and target until they end", () => {
    const { game, players } = match();
    const { red, blue } = players;
    const onBlue = red.createAttack(blue, 10.5, null, new TileSet());
    const onNobody = red.createAttack(game.terraNullius(), 5, null, new TileSet());
    // The order only marks the attack as retreating. It stays in both lists until it is deleted.
    red.orderRetreat(onBlue.id());
    // Troops keep their fraction here, and an attack on land without an owner has 0 as its target.
    expect(red.toUpdate().outgoingAttacks).toEqual([
      { attackerID: 1, targetID: 2, troops: 10.5, id: onBlue.id(), retreating: true },
      { attackerID: 1, targetID: 0, troops: 5, id: onNobody.id(), retreating: false },
    ]);
    expect(blue.incomingAttacks()).toEqual([onBlue]);
    onBlue.delete();
    // Deleting one attack takes it from the attacker and from the target, and leaves the other
    // attack alone.
    expect([red.outgoingAttacks(), blue.incomingAttacks()]).toEqual([[onNobody], []]);
  });

  it("between humans and nations are forbidden right after the spawn, but not with bots", () => {
    const { players } = testGame({
      map: ["hnb"],
      players: { human: {}, nation: { type: PlayerType.Nation }, bot: { type: PlayerType.Bot } },
      fromSpawnPhase: true,
    });
    const { human, nation, bot } = players;
    expect([human.canAttackPlayer(nation), nation.canAttackPlayer(human)]).toEqual([false, false]);
    // A bot on either side lifts the ban, so both directions are checked.
    expect([human.canAttackPlayer(bot), bot.canAttackPlayer(human)]).toEqual([true, true]);
  });
});

describe("friends", () => {
  it("are team mates and allies, as long as they are connected", () => {
    const { players } = testGame({
      map: ["rmbc"],
      players: {
        red: { team: "Red" },
        mate: { team: "Red" },
        bot: { team: TeamName.Bot },
        clanker: { team: TeamName.Bot },
      },
    });
    const { red, mate, bot, clanker } = players;
    ally(red, bot);
    // The mate is a friend by team and the bot by alliance. Another bot is neither, and a player
    // is not a friend of itself.
    expect([mate, bot, clanker, red].map((other) => red.isFriendly(other))).toEqual([
      true,
      true,
      false,
      false,
    ]);
    // Sharing the team of the bots does not make two bots team mates.
    expect(bot.isOnSameTeam(clanker)).toBe(false);
    bot.markDisconnected(true);
    // The second argument makes disconnected players count as friends too.
    expect([red.isFriendly(bot), red.isFriendly(bot, true)]).toEqual([false, true]);
  });

  it("can get a new alliance request after 300 ticks, or at once if they sent one", () => {
    const { players, tick } = match();
    const { red, blue } = players;
    const request = red.createAllianceRequest(blue);
    // Red's request is still open, so red can't send another, but blue may answer with one of its
    // own.
    expect(red.canSendAllianceRequest(blue)).toBe(false);
    expect(blue.canSendAllianceRequest(red)).toBe(true);
    tick(10);
    request?.reject();
    // 10 and 289 make 299 ticks since the request was sent. The wait counts from sending and not
    // from the rejection, so one more tick ends it.
    tick(289);
    expect(red.canSendAllianceRequest(blue)).toBe(false);
    tick();
    expect(red.canSendAllianceRequest(blue)).toBe(true);
  });

  it("can renew their alliance in its last 300 ticks", () => {
    const { players, tick } = match();
    const { red, blue } = players;
    ally(red, blue);
    // The window opens 2700 ticks after the alliance began, which fits an alliance of 3000 ticks
    // with a window of 300.
    tick(2699);
    expect(red.allianceInfo(blue)?.canExtend).toBe(false);
    tick();
    red.allianceWith(blue)?.addExtensionRequest(red);
    // Red has already agreed, so it can't do so again, although the window is open. Blue sees this
    // and can still agree.
    expect(red.allianceInfo(blue)).toMatchObject({ inExtensionWindow: true, canExtend: false });
    expect(blue.allianceInfo(red)).toMatchObject({ otherAgreedToExtend: true, canExtend: true });
    expect(red.toUpdate().alliances).toMatchObject([{ other: "blue", hasExtensionRequest: true }]);
    expect(red.toUpdate().allies).toEqual([2]);
  });

  it("can only be betrayed while they are connected and no traitors", () => {
    const { players, tick } = match();
    const { red, blue, third } = players;
    ally(red, blue);
    ally(blue, third);
    // Blue is connected and no traitor, so leaving it makes red a traitor for 300 ticks.
    red.breakAlliance(red.alliances()[0]);
    expect([red.isTraitor(), red.getTraitorRemainingTicks(), red.betrayals()]).toEqual([
      true,
      300,
      1,
    ]);
    third.markDisconnected(true);
    // Blue's alliance with red is gone, so the first one left is with the third player. That
    // player is disconnected, and leaving it doesn't count as a betrayal.
    blue.breakAlliance(blue.alliances()[0]);
    expect(blue.betrayals()).toBe(0);
    tick(300);
    expect(red.isTraitor()).toBe(false);
  });
});

describe("relations", () => {
  // The rows sit on the limits: -50 itself is not yet hostile, 0 is neutral, and 50 is already
  // friendly.
  it.each([
    [-50.01, Relation.Hostile],
    [-50, Relation.Distrustful],
    [0, Relation.Neutral],
    [49.99, Relation.Neutral],
    [50, Relation.Friendly],
  ])("%d is %d", (value, relation) => {
    expect(relationFromValue(value)).toBe(relation);
  });

  it("move towards neutral, and never exceed 100", () => {
    const { red, blue, third } = match().players;
    // 150 is cut to 100, so the next change leaves 49.97, which is neutral. Without the cut it
    // would be 99.97 and friendly.
    red.updateRelation(blue, 150);
    red.updateRelation(blue, -50.03);
    red.updateRelation(third, -0.12);
    // The worst relation comes first.
    expect(red.allRelationsSorted()).toEqual([
      { player: third, relation: Relation.Distrustful },
      { player: blue, relation: Relation.Neutral },
    ]);
    red.updateRelation(blue, 0.03);
    expect(red.relation(blue)).toBe(Relation.Friendly);
    // A single step is enough to take blue below 50 again and to bring the third player from -0.12
    // back to neutral.
    red.decayRelations();
    expect(red.playerProfile()).toEqual({
      relations: { 2: Relation.Neutral, 3: Relation.Neutral },
      alliances: [],
    });
    expect(() => red.relation(red)).toThrow(/^cannot get relation with self: Player:{name:red,/);
  });
});

it("marks one target at a time", () => {
  const { players, tick } = match();
  const { red, blue, third } = players;
  ally(red, blue);
  blue.target(third);
  tick(10);
  red.target(third);
  tick(99);
  // Red's mark is 99 ticks old and still there, while blue's is 109 ticks old and gone.
  expect([red.targets(), blue.targets()]).toEqual([[third], []]);
  tick(50);
  // The wait outlasts the mark: 99 and 50 make 149 ticks since red marked its target, and at 150
  // it may mark one again.
  expect(red.canTarget(third)).toBe(false);
  tick();
  expect(red.canTarget(third)).toBe(true);
});

it("sends an emoji to the same recipient every 50 ticks at most", () => {
  const { players, tick } = match();
  const { red, blue } = players;
  red.sendEmoji(AllPlayers, "👋");
  // The wait is kept for each recipient, and all players together count as one of their own.
  expect([red.canSendEmoji(AllPlayers), red.canSendEmoji(blue)]).toEqual([false, true]);
  tick();
  red.sendEmoji(blue, "🔥");
  expect(red.outgoingEmojis().map((emoji) => emoji.recipientID)).toEqual([2, AllPlayers]);
  tick(49);
  // The emoji to all is 50 ticks old and the one to blue 49. Only the first wait is over, and only
  // the newer emoji is still listed.
  expect([red.canSendEmoji(AllPlayers), red.canSendEmoji(blue)]).toEqual([true, false]);
  expect(red.outgoingEmojis()).toHaveLength(1);
});

describe("donations", () => {
  it("transfer at most what the sender has, and report only that", () => {
    const { players, tick } = match();
    const { red, blue } = players;
    ally(red, blue);
    // The list is taken before the donations and still receives their messages, because updates
    // sent after a tick are added to it.
    const { [GameUpdateType.DisplayEvent]: events } = tick();
    expect(red.canDonateGold(blue)).toBe(true);
    // Each call returns what was really given. The last one finds no gold left, gives 0 and sends
    // no message, so three donations lead to four messages.
    expect([
      red.donateTroops(blue, 1e308),
      red.donateGold(blue, 10n ** 30n),
      red.donateGold(blue, 1n),
    ]).toEqual([1000, 500n, 0n]);
    expect([blue.troops(), blue.gold()]).toEqual([1000, 500n]);
    // The text shows a tenth of the troops, so 1000 appear as 100. Gold is shown as it is.
    expect(events).toMatchObject([
      { playerID: 1, params: { troops: "100", name: "blue" } },
      { playerID: 2, params: { troops: "100", name: "red" } },
      { playerID: 1, params: { gold: "500", name: "blue" } },
      { playerID: 2, params: { gold: "500", name: "red" }, goldAmount: 500n },
    ]);
  });

  it("of gold or troops to the same player are 100 ticks apart", () => {
    const { players, tick } = match();
    const { red, blue, third } = players;
    ally(red, blue);
    ally(red, third);
    red.donateGold(blue, 1n);
    tick(99);
    // Gold given to blue also blocks troops for blue, so both kinds share one wait. The third
    // player has a wait of its own.
    expect([blue, third].map((friend) => red.canDonateTroops(friend))).toEqual([false, true]);
    tick();
    expect(red.canDonateTroops(blue)).toBe(true);
  });

  it("to humans can be forbidden", () => {
    const { players } = testGame({
      map: ["hin"],
      players: { human: {}, idle: {}, nation: { type: PlayerType.Nation } },
      config: { donateGold: false },
    });
    const { human, idle, nation } = players;
    ally(human, idle);
    ally(human, nation);
    // The setting forbids gold for humans only, so the allied nation can still receive it.
    expect([idle, nation].map((friend) => human.canDonateGold(friend))).toEqual([false, true]);
    expect(human.canDonateTroops(idle)).toBe(true);
  });
});

describe("embargoes", () => {
  it("are renewed if they are temporary, and stay until they are lifted if they are permanent", () => {
    const { players, tick } = match();
    const { red, blue, third } = players;
    red.addEmbargo(blue, true);
    const { [GameUpdateType.EmbargoEvent]: events } = tick();
    red.addEmbargo(blue, true);
    red.addEmbargo(blue, false);
    // A temporary embargo doesn't replace a permanent one, so ending the temporary one next leaves
    // it in place.
    red.addEmbargo(blue, true);
    red.endTemporaryEmbargo(blue);
    expect(red.getEmbargoes()).toEqual([
      { createdAt: expect.any(Number), isTemporary: false, target: blue },
    ]);
    // Only red has an embargo, but the trade stops in both directions.
    expect([red.tradingPartners(), blue.tradingPartners()]).toEqual([[third], [third]]);
    // Kept to show that the reported set is a copy, which still names blue after the embargo is
    // lifted.
    const seen = red.toUpdate().embargoes;
    red.stopEmbargo(blue);
    red.stopEmbargo(third);
    expect([seen, red.toUpdate().embargoes]).toEqual([new Set(["blue"]), new Set()]);
    // Three embargoes after the tick give only two starts, as the last changes nothing. Lifting
    // one that doesn't exist is still reported as a stop.
    expect(events.map(({ event, embargoedID }) => [event, embargoedID])).toEqual([
      ["start", 2],
      ["start", 2],
      ["stop", 2],
      ["stop", 3],
    ]);
  });

  it("against all players need a player who is neither bot nor team mate, and have a cooldown", () => {
    const { players, tick } = match();
    const { red, blue } = players;
    expect(red.canEmbargoAll()).toBe(true);
    red.recordEmbargoAll();
    // The wait belongs to the player who used it, so blue is free to act. For red it is over 100
    // ticks later.
    expect([red.canEmbargoAll(), blue.canEmbargoAll()]).toEqual([false, true]);
    tick(100);
    expect(red.canEmbargoAll()).toBe(true);

    const { lonely } = testGame({
      map: ["lbm"],
      players: {
        lonely: { team: "Red" },
        bot: { type: PlayerType.Bot, team: TeamName.Bot },
        mate: { team: "Red" },
      },
    }).players;
    // The only others are a bot and a team mate, so nobody is left to put an embargo on.
    expect(lonely.canEmbargoAll()).toBe(false);
  });
});
