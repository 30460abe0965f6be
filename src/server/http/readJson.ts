import { HttpError } from "./HttpError";

/** An empty body reads as undefined. */
export function readJson(text: string): unknown {
  if (text === "") return undefined;
  try {
    return JSON.parse(text);
  } catch {
    throw new HttpError(400, "invalid_json", "The body is not JSON.");
  }
}
