import { wait } from "../../foundation/wait";

/** Repeats a call after each wait, as long as `shouldRetry` is true. Returns the last answer. */
export async function retryWhile<T>(
  shouldRetry: (answer: T) => boolean,
  waitsMs: readonly number[],
  call: () => Promise<T>,
): Promise<T> {
  let answer = await call();
  for (const waitMs of waitsMs) {
    if (!shouldRetry(answer)) break;
    await wait(waitMs);
    answer = await call();
  }
  return answer;
}
