/*
 * Tests when a nation sends emojis: the pause between attack emojis, the single congratulation for
 * the winner, and the random choices behind casual ones. A constant or recording random source
 * replaces chance, and the emojis are read from the updates of the ticks that follow.
 */
import { expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { emojiTable, GameMode, PlayerType } from "../../../protocol/vocabulary";
import {
  EMOJI_ANGRY,
  EMOJI_CONGRATULATE,
  EMOJI_HECKLE,
  EMOJI_NUKE,
} from "../../execution/diplomacy/emoji";
import { constantRandom } from "../../testing/constantRandom";
import { testGame } from "../../testing/testGame";
import { EmojiBehavior } from "./EmojiBehavior";

/**
 * A share of 0 lets the random checks succeed, and 0.99 makes them fail. Red owns 4 tiles, the
 * human 3 and the other nation 2, so red is the largest nation.
 */
function scene(share: number, gameMode = GameMode.FFA) {
  const { game, players, tick } = testGame({
    map: ["rrrrhhhoo"],
    players: {
      red: { type: PlayerType.Nation, team: "Red" },
      human: { team: "Blue" },
      other: { type: PlayerType.Nation, team: "Blue" },
    },
    config: { gameMode, playerTeams: 2 },
  });
  const behavior = new EmojiBehavior(constantRandom(share), game, players.red);
  /** Runs ticks. Returns the recipients and emojis that red has sent in them. */
  const said = (ticks = 2) =>
    tick(ticks)[GameUpdateType.Emoji].map(({ emoji }) => [emoji.recipientID, emoji.message]);
  return { game, ...players, behavior, said };
}

const text = (group: readonly number[]) => emojiTable[group[0]];

it("sends an attacked human at most one emoji in 300 ticks", () => {
  const { red, human, other, behavior, said } = scene(0);
  behavior.maybeSendAttackEmoji(other);
  behavior.maybeSendAttackEmoji(human);
  // The attack on the other nation sends nothing, because only humans get these emojis.
  expect(said()).toEqual([[human.smallID(), text(EMOJI_HECKLE)]]);
  red.updateRelation(human, -20);
  // With the 2 ticks above, this makes 300. The next attempt is still too early, and the one a
  // tick later goes through. The emoji is now angry because the relation has dropped.
  expect(said(298)).toEqual([]);
  behavior.maybeSendAttackEmoji(human);
  expect(said(1)).toEqual([]);
  behavior.maybeSendAttackEmoji(human);
  expect(said()).toEqual([[human.smallID(), text(EMOJI_ANGRY)]]);

  const silent = scene(0.99);
  silent.behavior.maybeSendAttackEmoji(silent.human);
  silent.behavior.maybeSendEmoji(silent.human, EMOJI_NUKE);
  expect(silent.said()).toEqual([]);
});

it("congratulates the winner once: as the largest nation in a free-for-all, or for a losing team", () => {
  const alone = scene(0.99);
  const { game, red, human, behavior, said } = alone;
  game.setWinner(human, {});
  // The smaller nation must stay silent, so the one message below can only be red's.
  new EmojiBehavior(constantRandom(0.99), game, alone.other).maybeSendCasualEmoji();
  behavior.maybeSendCasualEmoji();
  expect(said()).toEqual([[human.smallID(), text(EMOJI_CONGRATULATE)]]);
  // Even 60 ticks later, a second call sends nothing.
  said(60);
  behavior.maybeSendCasualEmoji();
  expect(said()).toEqual([]);

  for (const [winner, words] of [
    [red.team(), []],
    [human.team(), [["AllPlayers", text(EMOJI_CONGRATULATE)]]],
  ] as const) {
    const inTeams = scene(0.99, GameMode.Team);
    inTeams.game.setWinner(winner ?? "", {});
    inTeams.behavior.maybeSendCasualEmoji();
    expect(inTeams.said()).toEqual(words);
  }
});

it("makes one random choice for each kind of emoji, and greets only early in the match", () => {
  const { game, behavior } = scene(0.99);
  const random = constantRandom(0.99);
  const odds: number[] = [];
  random.chance = (n) => {
    odds.push(n);
    return false;
  };
  const counted = new EmojiBehavior(random, game, game.players()[0]);
  // This call uses the scene's own random source, so it adds nothing to the recorded odds.
  behavior.maybeSendCasualEmoji();
  counted.maybeSendCasualEmoji();
  expect(odds).toEqual([16, 8, 300, 250, 40, 250]);
  odds.length = 0;
  game.ticks = () => 6000;
  counted.maybeSendCasualEmoji();
  // Late in the match, the number of choices stays the same and only the last one becomes far less
  // likely.
  expect(odds).toEqual([16, 8, 300, 250, 40, 10_000]);
});
