import { abortAfter } from "../../foundation/timeLimit";

/** Longer than any request under the lock may take. */
const maxWaitMs = 16_000;

let lastTask: Promise<unknown> = Promise.resolve();

/**
 * Runs one task at a time that uses up the refresh token, over all tabs where the
 * browser can do that. The task must not fail.
 */
export async function withAuthLock<T>(task: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks;
  if (!locks) {
    const turn = lastTask.then(task);
    lastTask = turn;
    return turn;
  }
  try {
    return await locks.request("duskward-auth-refresh", { signal: abortAfter(maxWaitMs) }, task);
  } catch {
    // A sleeping tab holds the lock, or this frame may not have it.
    return task();
  }
}
