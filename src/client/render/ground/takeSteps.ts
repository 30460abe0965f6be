/** Goes on with some long work, a step at least, until the time is up. Gives what is left of it. */
export function takeSteps(work: Iterator<void> | null, end: number): Iterator<void> | null {
  if (!work) return null;
  do {
    if (work.next().done) return null;
  } while (performance.now() < end);
  return work;
}
