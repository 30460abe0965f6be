/** Repeats a call after each wait, as long as that may help. Gives back the last answer. */
export async function retryWhile<T>(
  mayHelp: (answer: T) => boolean,
  waitsMs: readonly number[],
  call: () => Promise<T>,
): Promise<T> {
  let answer = await call();
  for (const waitMs of waitsMs) {
    if (!mayHelp(answer)) break;
    await new Promise((resolve) => setTimeout(resolve, waitMs));
    answer = await call();
  }
  return answer;
}
