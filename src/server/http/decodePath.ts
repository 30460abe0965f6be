/*
 * Decodes the escapes in a path and answers broken ones, such as `%zz`, with 400.
 */
import { Refusal } from "./Refusal";

export function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    throw new Refusal(400, "invalid_path", "The path has a broken escape.");
  }
}
