/*
 * Builds names for bots and nations from random words, and replaces the names of humans with words
 * chosen by a hash.
 */
import { stringHash } from "../../protocol/textHash";
import { PlayerType } from "../../protocol/vocabulary";
import type { SeededRandom } from "../basics/SeededRandom";
import { botNameAdjectives, botNameNouns, nationNameNouns, nationNameTemplates } from "./nameWords";

const MAX_ATTEMPTS = 1000;

export function randomBotName(random: SeededRandom): string {
  const adjective = random.randElement(botNameAdjectives);
  return `${adjective} ${random.randElement(botNameNouns)}`;
}

export function generateNationName(random: SeededRandom): string {
  const template = random.randElement(nationNameTemplates);
  const noun = random.randElement(nationNameNouns);
  // The word boundaries protect other words: in "N Network" only the first N is replaced.
  return template.replace(/\bN\b/, noun).replace(/\bP\b/, pluralizeNoun(noun));
}

export function generateUniqueNationName(
  random: SeededRandom,
  taken: { has(name: string): boolean },
): string {
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const name = generateNationName(random);
    if (!taken.has(name)) return name;
  }
  // Numbers end the search even if all combinations are taken. The caller must add the result to
  // `taken` itself.
  const name = generateNationName(random);
  let number = 1;
  while (taken.has(`${name} ${number}`)) number++;
  return `${name} ${number}`;
}

export function pluralizeNoun(word: string): string {
  if (/(s|ch|sh|x|z)$/.test(word)) return `${word}es`;
  // A vowel before the y keeps it: Donkey becomes Donkeys, but Jelly becomes Jellies.
  if (/[^aeiou]y$/.test(word)) return `${word.slice(0, -1)}ies`;
  return word === "Potato" || word === "Tomato" ? `${word}es` : `${word}s`;
}

/** A name that hides the real one. Equal names give equal results. Null for bots and nations. */
export function anonymousHumanName(name: string, type: PlayerType): string | null {
  if (type !== PlayerType.Human) return null;
  const hash = stringHash(name);
  const adjective = botNameAdjectives[hash % botNameAdjectives.length];
  // Dividing first makes the noun independent of the remainder that chose the adjective. With 10
  // adjectives, a hash of 25 would give adjective 5 and noun 2.
  const noun = botNameNouns[Math.floor(hash / botNameAdjectives.length) % botNameNouns.length];
  return `👤 ${adjective} ${noun}`;
}
