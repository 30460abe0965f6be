const bracketedTag = /\[([a-zA-Z0-9]{2,5})\]/;

/** The tag that a player has written in brackets, as typed. */
export function rawClanTag(playerName: string): string | null {
  return bracketedTag.exec(playerName)?.[1] ?? null;
}
export { rawClanTag as rawClanTagOf };

/** The tag in upper case. Players with the same one belong to the same clan. */
export function clanTagOf(playerName: string): string | null {
  return rawClanTag(playerName)?.toUpperCase() ?? null;
}

/** Removes all characters from a typed tag that clan tags can't have. */
export function sanitizeClanTag(typed: string): string {
  return typed
    .replace(/[^a-zA-Z0-9]/g, "")
    .slice(0, 5)
    .toUpperCase();
}
