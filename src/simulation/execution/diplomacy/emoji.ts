/*
 * Defines the groups of emojis from which computer players choose, and decides how a nation reacts
 * to an emoji sent to it. `respondToEmoji` changes the relation at once but only returns the index
 * of the reply, so sending it is up to the caller. Incoming emojis arrive as text and replies
 * leave as indexes, with `emojiTable` linking the two.
 */
import {
  AllPlayers,
  Difficulty,
  emojiTable,
  PlayerType,
  Relation,
} from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Indexes in `emojiTable`. A computer player sends a random one of them. */
export type EmojiGroup = readonly number[];

/**
 * These numbers depend on the order of `emojiTable`. If an entry moves there, the groups silently
 * mean other emojis.
 */
export const EMOJI_ASSIST_ACCEPT: EmojiGroup = [20, 25, 41]; // 👍 🤝 🎯
export const EMOJI_RELATION_TOO_LOW: EmojiGroup = [12, 24]; // 🥱 🤦
export const EMOJI_TARGET_ME: EmojiGroup = [6, 32]; // 🥺 💀
export const EMOJI_TARGET_ALLY: EmojiGroup = [27, 21]; // 🕊️ 👎
export const EMOJI_HECKLE: EmojiGroup = [10]; // 😈
export const EMOJI_ANGRY: EmojiGroup = [9]; // 😡
export const EMOJI_BOAT: EmojiGroup = [52]; // ⛵
export const EMOJI_NUKE: EmojiGroup = [33, 31]; // ☢️ 💥
export const EMOJI_RETORT: EmojiGroup = [14, 9, 11, 5, 7]; // 🖕 😡 🤡 😞 😭
export const EMOJI_LOVE: EmojiGroup = [48, 1, 2]; // ❤️ 😊 🥰
export const EMOJI_CONFUSED: EmojiGroup = [57, 11]; // ❓ 🤡
export const EMOJI_BRAG: EmojiGroup = [38, 39, 19]; // 👑 🥇 💪
export const EMOJI_CHARM_ALLIES: EmojiGroup = [25, 3, 19]; // 🤝 😇 💪
export const EMOJI_ANNOY_TRAITORS: EmojiGroup = [11, 24]; // 🤡 🤦
export const EMOJI_RAT: EmojiGroup = [59]; // 🐀
export const EMOJI_OVERWHELMED: EmojiGroup = [32, 26, 8, 6, 7, 5, 13, 15]; // 💀 🆘 😱 🥺 😭 😞 🫡 👋
export const EMOJI_CONGRATULATE: EmojiGroup = [16]; // 👏
export const EMOJI_PLEASE: EmojiGroup = [18, 6]; // 🙏 🥺
export const EMOJI_YAWN: EmojiGroup = [12]; // 🥱
export const EMOJI_HANDSHAKE: EmojiGroup = [25]; // 🤝
export const EMOJI_THUMBS_UP: EmojiGroup = [20]; // 👍
export const EMOJI_BORED: EmojiGroup = [57, 12]; // ❓ 🥱
export const EMOJI_GREET: EmojiGroup = [15]; // 👋

/**
 * Looked up once, because `respondToEmoji` compares texts and not indexes.
 */
const MIDDLE_FINGER = emojiTable[14];
const CLOWN = emojiTable[11];
const FRIENDLY_EMOJIS = [27, 28, 48, 2, 16].map((index) => emojiTable[index]); // 🕊️ 🏳️ ❤️ 🥰 👏

/**
 * Lets a nation react to an emoji. Can change its relation to the sender. Returns the emoji that
 * the nation sends back, if any.
 */
export function respondToEmoji(
  game: Game,
  random: SeededRandom,
  sender: Player,
  recipient: Player | typeof AllPlayers,
  emoji: string,
): number | null {
  if (recipient === AllPlayers || recipient.type() !== PlayerType.Nation) return null;
  // A nation that can't reply doesn't react at all, so its relation stays unchanged too.
  if (!recipient.canSendEmoji(sender)) return null;

  if (emoji === MIDDLE_FINGER) {
    recipient.updateRelation(sender, -100);
    return random.randElement(EMOJI_RETORT);
  }
  if (emoji === CLOWN) {
    recipient.updateRelation(sender, -10);
    return random.randElement(EMOJI_CONFUSED);
  }
  if (FRIENDLY_EMOJIS.includes(emoji)) {
    // Only on Easy does kindness improve the relation. The reply comes on every difficulty.
    if (game.config().gameConfig().difficulty === Difficulty.Easy) {
      recipient.updateRelation(sender, 15);
    }
    // This is the sender's relation to the nation, which the update above doesn't touch. `Neutral`
    // is enough for a loving reply.
    const isMutual = sender.relation(recipient) >= Relation.Neutral;
    return random.randElement(isMutual ? EMOJI_LOVE : EMOJI_CONFUSED);
  }
  return null;
}
