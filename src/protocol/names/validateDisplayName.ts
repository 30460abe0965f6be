import { BLOCKED_DISPLAY_NAME_WORDS } from "./blockedWords";

/** In Unicode code points, so that most emojis count as one character. */
export const MIN_DISPLAY_NAME_LENGTH = 3;
export const MAX_DISPLAY_NAME_LENGTH = 40;

export type DisplayNameCheck =
  | { isValid: true }
  /** `error` is "" for an empty name, because the player has not typed one yet. */
  | { isValid: false; error: "" | "too_short" | "too_long" | "profane" };

/** For the page before it sends a name, and for the server when it receives one. */
export function validateDisplayName(name: string): DisplayNameCheck {
  const trimmed = name.trim();
  const length = [...trimmed].length;
  if (length === 0) return { isValid: false, error: "" };
  if (length < MIN_DISPLAY_NAME_LENGTH) return { isValid: false, error: "too_short" };
  if (length > MAX_DISPLAY_NAME_LENGTH) return { isValid: false, error: "too_long" };
  return containsBlockedWord(trimmed) ? { isValid: false, error: "profane" } : { isValid: true };
}

const isLatinWord = (word: string) => /^[a-z]+$/.test(word);
const latinWords = BLOCKED_DISPLAY_NAME_WORDS.filter(isLatinWord);
const otherWords = BLOCKED_DISPLAY_NAME_WORDS.filter((word) => !isLatinWord(word)).map(
  normalizeForBlockCheck,
);

export function containsBlockedWord(text: string): boolean {
  const letters = foldLeetLetters(text);
  const joined = normalizeForBlockCheck(text);
  return (
    latinWords.some((word) => letters.includes(word)) ||
    otherWords.some((word) => joined.includes(word))
  );
}

/** Removes spaces, invisible characters and signs that can separate the letters of a word. */
function normalizeForBlockCheck(text: string): string {
  return text
    .normalize("NFKC")
    .toLowerCase()
    .replace(/[\s\p{Cf}_\-.[\]'"!@#*]+/gu, "");
}

const LEETSPEAK_MAP: Readonly<Record<string, string>> = {
  "0": "o",
  "1": "i",
  "3": "e",
  "4": "a",
  "5": "s",
  "7": "t",
  "@": "a",
  $: "s",
};

/** Keeps only Latin letters. Replaces digits and signs that look like letters. */
function foldLeetLetters(text: string): string {
  return text
    .normalize("NFKC")
    .toLowerCase()
    .replace(/[^a-z]/gu, (character) => LEETSPEAK_MAP[character] ?? "");
}
