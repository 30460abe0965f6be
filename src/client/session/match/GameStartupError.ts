/**
 * Maps each startup failure code to its message; the error carries the code for callers and the
 * original error as `cause`.
 */
const messages = {
  map_load_failed: "Failed to load map",
  worker_init_failed: "Failed to initialize game worker",
  renderer_init_failed: "Failed to initialize renderer",
};

/** An error while the page prepares a match. */
export class GameStartupError extends Error {
  override readonly name = "GameStartupError";

  constructor(
    readonly code: keyof typeof messages,
    cause: unknown,
  ) {
    super(messages[code], { cause });
  }
}
