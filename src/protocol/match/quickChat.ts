import phrases from "./QuickChat.json";

export type QuickChatCategory = keyof typeof phrases;

export interface QuickChatPhrase {
  readonly key: string;
  /** Whether the phrase names a player. */
  readonly requiresPlayer: boolean;
}

export const quickChatPhrases: Readonly<Record<QuickChatCategory, readonly QuickChatPhrase[]>> =
  phrases;

/** All phrases as they are sent: category, dot, key. */
export const quickChatKeys: readonly string[] = Object.entries(quickChatPhrases).flatMap(
  ([category, entries]) => entries.map(({ key }) => `${category}.${key}`),
);
