import { isValidId } from "../../../protocol/fieldSchemas";
import { parseUrl } from "../../foundation/parseUrl";

/** Returns the id in a link to a game. Any other text stays unchanged. */
export function extractLobbyIdFromUrl(text: string): string {
  if (!text.startsWith("http")) return text;
  const url = parseUrl(text);
  if (!url) {
    console.warn("Failed to parse lobby URL");
    return text;
  }
  const id = /game\/([^/]*)/.exec(url.pathname)?.[1];
  return id && isValidId(id) ? id : text;
}

/** Returns the id in a typed or pasted text. Null if the text has no valid id. */
export function normalizeLobbyId(text: string): string | null {
  // The form replaces a link by its id while the player still types the query after it.
  const [id] = extractLobbyIdFromUrl(text.trim()).split("?");
  return isValidId(id) ? id : null;
}
