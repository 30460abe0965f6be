import { translateOrKeep } from "./translate";

/** One of the phrases in which players talk to each other. */
export function quickChatText(category: string, phrase: string): string {
  return translateOrKeep(`chat.${category}.${phrase}`);
}
