/*
 * Checks how much of a gift of troops or gold arrives, how it changes a nation's relation to the
 * giver and which emoji comes back. `give` plays the whole exchange in a new match and returns
 * both players with the answers, so each test only picks the gift and the giver's means.
 */
import { describe, expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { Difficulty, emojiTable, PlayerType, Relation } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Player } from "../../model/Player";
import { testGame } from "../../testing/testGame";
import { DonateGoldExecution } from "./DonateGoldExecution";
import { DonateTroopExecution } from "./DonateTroopExecution";
import { EMOJI_BORED, EMOJI_LOVE, EMOJI_THUMBS_UP } from "./emoji";

vi.spyOn(console, "warn").mockImplementation(() => {});

/**
 * Sends an ally's gift to a nation, which can have 51,933 troops at most. Returns the nation's
 * answers.
 */
function give(gift: (from: Player) => Execution, from = { troops: 30_000, gold: 90_000n }) {
  const { players, begin, tick } = testGame({
    map: ["rrrnnn"],
    players: { red: from, nation: { type: PlayerType.Nation, troops: 20_000, gold: 0n } },
    config: { difficulty: Difficulty.Easy },
  });
  const { red, nation } = players;
  // The alliance alone doesn't make the nation friendly, as the rows that expect `Neutral` show. A
  // friendly relation is therefore the effect of the gift.
  red.createAllianceRequest(nation)?.accept();
  begin(gift(red));
  tick();
  // The answer is an execution of its own and shows up one tick after the gift. Its text is turned
  // back into a table index to compare it with the emoji groups.
  const answers = tick()[GameUpdateType.Emoji].map(({ emoji }) =>
    emojiTable.indexOf(emoji.message),
  );
  return { red, nation, answers };
}

describe("a gift of troops", () => {
  // Null gives a third of the sender's troops, 10,000 of 30,000. The other two amounts lie on
  // either side of the point where the nation becomes friendly.
  it.each([
    { gift: null, given: 10_000, relation: Relation.Friendly, answer: EMOJI_LOVE },
    { gift: 4722, given: 4722, relation: Relation.Friendly, answer: EMOJI_LOVE },
    { gift: 3994, given: 3994, relation: Relation.Neutral, answer: EMOJI_BORED },
  ])("of $gift", ({ gift, given, relation, answer }) => {
    const { red, nation, answers } = give((from) => new DonateTroopExecution(from, "nation", gift));
    expect([red.troops(), nation.troops()]).toEqual([30_000 - given, 20_000 + given]);
    expect(nation.relation(red)).toBe(relation);
    // The nation picks at random from the group, so any member is right.
    expect(answer).toContain(answers[0]);
  });

  it("is limited to the sender's troops and to the recipient's maximum", () => {
    // Red has 500 troops, so all of them go, too few to improve the relation.
    const poor = give((from) => new DonateTroopExecution(from, "nation", 1e9), {
      troops: 500,
      gold: 0n,
    });
    expect([poor.red.troops(), poor.nation.relation(poor.red)]).toEqual([0, Relation.Neutral]);
    // The nation starts with 20,000 troops, so only 31,933 of the 90,000 fit in.
    const rich = give((from) => new DonateTroopExecution(from, "nation", 1e9), {
      troops: 90_000,
      gold: 0n,
    });
    expect(rich.nation.troops()).toBe(51_933);
  });
});

describe("a gift of gold", () => {
  // After some 150 ticks, each 2600 gold improve the relation, not each 2500 as at the start.
  it.each([
    { gift: null, given: 30_000n, answer: EMOJI_LOVE, relation: Relation.Friendly },
    { gift: 5300.9, given: 5300n, answer: EMOJI_THUMBS_UP, relation: Relation.Neutral },
    { gift: 2500, given: 2500n, answer: EMOJI_BORED, relation: Relation.Neutral },
    { gift: 1e300, given: 90_000n, answer: EMOJI_LOVE, relation: Relation.Friendly },
  ])("of $gift", ({ gift, given, relation, answer }) => {
    // 5300.9 loses its fraction and contains two full steps of 2600. 2500 contains none, so it
    // earns a bored answer. 1e300 is cut to the 90,000 that red owns.
    const { red, nation, answers } = give((from) => new DonateGoldExecution(from, "nation", gift));
    expect([red.gold(), nation.gold()]).toEqual([90_000n - given, given]);
    expect(nation.relation(red)).toBe(relation);
    expect(answer).toContain(answers[0]);
  });
});

it.each([Number.NaN, Number.POSITIVE_INFINITY, -5, 0])("a gift of %s is refused", (amount) => {
  // Both kinds of gift must refuse the amount before anything moves, and a refused gift gets no
  // emoji.
  const gifts = [DonateTroopExecution, DonateGoldExecution];
  for (const Gift of gifts) {
    const { red, nation, answers } = give((from) => new Gift(from, "nation", amount));
    expect([red.troops(), red.gold(), nation.troops()]).toEqual([30_000, 90_000n, 20_000]);
    expect(answers).toEqual([]);
  }
});
