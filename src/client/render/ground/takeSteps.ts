/** Runs one step of `work`, and more until the time `end`. Returns null once `work` is done. */
export function takeSteps(work: Iterator<void> | null, end: number): Iterator<void> | null {
  if (!work) return null;
  do {
    if (work.next().done) return null;
  } while (performance.now() < end);
  return work;
}
