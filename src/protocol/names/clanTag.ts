const bracketedTag = /\[([a-zA-Z0-9]{2,5})\]/;

/** The tag that a player wrote in brackets, as typed. */
export function rawClanTag(playerName: string): string | null {
  return bracketedTag.exec(playerName)?.[1] ?? null;
}
export { rawClanTag as rawClanTagOf };

/** The tag by which players are grouped: two spellings of one tag are the same clan. */
export function clanTagOf(playerName: string): string | null {
  return rawClanTag(playerName)?.toUpperCase() ?? null;
}

/** What is left of the text in a tag field once it is fit to be a tag. */
export function sanitizeClanTag(typed: string): string {
  return typed
    .replace(/[^a-zA-Z0-9]/g, "")
    .slice(0, 5)
    .toUpperCase();
}
