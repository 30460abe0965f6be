import { abortAfter } from "../../foundation/timeLimit";

/** Longer than the time limit of all requests that are sent under the lock. */
const maxWaitMs = 16_000;

let lastTask: Promise<unknown> = Promise.resolve();

/**
 * Runs one task at a time, because each uses up the refresh token. If the browser supports it, the
 * lock includes all tabs. The task must not throw.
 */
export async function withAuthLock<T>(task: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks;
  if (!locks) {
    const result = lastTask.then(task);
    lastTask = result;
    return result;
  }
  try {
    return await locks.request("duskward-auth-refresh", { signal: abortAfter(maxWaitMs) }, task);
  } catch {
    // A suspended tab holds the lock, or the browser denies it to this iframe.
    return task();
  }
}
