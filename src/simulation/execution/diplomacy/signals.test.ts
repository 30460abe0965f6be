/*
 * Covers the signals that players send each other: emojis, quick chats, target marks and embargoes
 * against everyone. Each test starts the executions on a map one row high, then reads the updates
 * of the following ticks or the relations and embargoes that remain. Several tests send a valid
 * signal together with ones that must have no effect, so the exact lists also prove that nothing
 * else got through.
 */
import { expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { AllPlayers, Difficulty, PlayerType, Relation } from "../../../protocol/vocabulary";
import { testGame } from "../../testing/testGame";
import { EmbargoAllExecution } from "./EmbargoAllExecution";
import { EmojiExecution } from "./EmojiExecution";
import { QuickChatExecution } from "./QuickChatExecution";
import { TargetPlayerExecution } from "./TargetPlayerExecution";

vi.spyOn(console, "warn").mockImplementation(() => {});
vi.spyOn(console, "log").mockImplementation(() => {});

const MIDDLE_FINGER = 14;
const HEART = 48;

it.each([
  { emoji: MIDDLE_FINGER, difficulty: Difficulty.Hard, relation: Relation.Hostile, answers: 1 },
  { emoji: 11, difficulty: Difficulty.Hard, relation: Relation.Distrustful, answers: 1 },
  { emoji: HEART, difficulty: Difficulty.Easy, relation: Relation.Neutral, answers: 1 },
  { emoji: HEART, difficulty: Difficulty.Hard, relation: Relation.Distrustful, answers: 1 },
  { emoji: 0, difficulty: Difficulty.Easy, relation: Relation.Distrustful, answers: 0 },
])("a nation answers emoji $emoji on $difficulty", ({ emoji, difficulty, relation, answers }) => {
  const { players, begin, tick } = testGame({
    map: ["rn"],
    players: { red: {}, nation: { type: PlayerType.Nation } },
    config: { difficulty },
  });
  const { red, nation } = players;
  // The insults start from a neutral relation. The other emojis start at -10, which is
  // distrustful, so a heart on Easy visibly lifts it: -10 + 15 = 5 is neutral. On Hard the heart
  // is answered but the relation stays.
  if (emoji !== 11 && emoji !== MIDDLE_FINGER) nation.updateRelation(red, -10);
  // The same emoji is sent twice, but only one gets through.
  begin(new EmojiExecution(red, "nation", emoji), new EmojiExecution(red, "nation", emoji));
  expect(tick()[GameUpdateType.Emoji]).toHaveLength(1);
  // The nation's reply is an execution of its own and appears one tick after red's emoji.
  expect(tick()[GameUpdateType.Emoji]).toHaveLength(answers);
  expect(nation.relation(red)).toBe(relation);

  // The nation ignores emojis while it can't send another one to red.
  nation.updateRelation(red, 200);
  begin(new EmojiExecution(red, AllPlayers, MIDDLE_FINGER));
  tick(2);
  expect(nation.relation(red)).toBe(Relation.Friendly);
});

it("a chat reaches both sides, the recipient first", () => {
  const { players, begin, tick } = testGame({
    map: ["rb"],
    players: { red: {}, blue: {} },
  });
  const { red, blue } = players;
  // The second chat has an unknown key and the third names an unknown player. Both are dropped,
  // which leaves the two copies of the first.
  begin(
    new QuickChatExecution(red, "blue", "help.troops"),
    new QuickChatExecution(red, "blue", "help.nothing"),
    new QuickChatExecution(red, "blue", "help.troops", "nobody"),
  );
  // Each copy names the other side in `recipient`, so blue's copy says "red".
  expect(tick()[GameUpdateType.DisplayChatEvent]).toMatchObject([
    { category: "help", key: "troops", playerID: blue.smallID(), isFrom: true, recipient: "red" },
    { category: "help", key: "troops", playerID: red.smallID(), isFrom: false, recipient: "blue" },
  ]);
});

it("marking a player as a target worsens that player's relation", () => {
  const { players, begin, tick } = testGame({
    map: ["rbg"],
    players: { red: {}, blue: {}, green: {} },
  });
  const { red, blue, green } = players;
  // Only the first mark succeeds. For green `canTarget` is false by then, and `act` returns before
  // it changes the relation.
  begin(new TargetPlayerExecution(red, "blue"), new TargetPlayerExecution(red, "green"));
  tick();
  expect(red.targets()).toEqual([blue]);
  // The mark costs 40 points, enough for distrust but not for hostility.
  expect([blue.relation(red), green.relation(red)]).toEqual([
    Relation.Distrustful,
    Relation.Neutral,
  ]);
});

it("an embargo against all players excludes bots and team mates, and has a cooldown", () => {
  const { players, begin, tick } = testGame({
    map: ["rgbfo"],
    players: {
      red: { team: "Red" },
      friend: { team: "Red" },
      green: { team: "Green" },
      blue: { team: "Blue" },
      other: { type: PlayerType.Bot, team: "Bot" },
    },
  });
  const { red, green, blue } = players;
  // This temporary embargo exists before the general one and must stay temporary when that starts.
  red.addEmbargo(green, true);
  const embargoes = () =>
    red.getEmbargoes().map(({ target, isTemporary }) => [target.id(), isTemporary]);
  begin(new EmbargoAllExecution(red, "start"));
  expect(embargoes()).toEqual([
    ["green", true],
    ["blue", false],
  ]);
  begin(new EmbargoAllExecution(red, "stop"));
  // The stop comes too soon after the start and is ignored.
  expect(red.hasEmbargoAgainst(blue)).toBe(true);
  tick(100);
  // After the wait, the stop also removes the temporary embargo against green.
  begin(new EmbargoAllExecution(red, "stop"));
  expect(embargoes()).toEqual([]);
});
