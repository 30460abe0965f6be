import { translateIfKnown } from "./translate";

/** One of the phrases in which players talk to each other. */
export function quickChatText(category: string, phrase: string): string {
  const key = `chat.${category}.${phrase}`;
  return translateIfKnown(key) ?? key;
}
