import { isValidId } from "../../../protocol/fieldSchemas";
import { parseUrl } from "../../foundation/parseUrl";

/** The id in the link to a game. Any other text stays as it is. */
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

/** What a player typed or pasted, as an id. Null when there is none in it. */
export function normalizeLobbyId(text: string): string | null {
  // The id takes the place of a typed link as soon as it is there, before the rest is.
  const [id] = extractLobbyIdFromUrl(text.trim()).split("?");
  return isValidId(id) ? id : null;
}
