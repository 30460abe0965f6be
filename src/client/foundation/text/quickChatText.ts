import { translateOrKeep } from "./translate";

/** The translation of a prepared chat phrase, which players choose from a menu. */
export function quickChatText(category: string, phrase: string): string {
  return translateOrKeep(`chat.${category}.${phrase}`);
}
