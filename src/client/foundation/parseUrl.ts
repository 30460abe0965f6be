/** Null for a text that is no address. `URL.canParse` is missing in browsers that play the game. */
export function parseUrl(text: string, base?: string): URL | null {
  try {
    return new URL(text, base);
  } catch {
    return null;
  }
}
