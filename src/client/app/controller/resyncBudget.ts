/** A match that falls out of step this often would do so again. */
const MAX_DESYNC_RESYNCS = 2;

/** Whether one more try is worth it, after so many for the same match. */
export function hasResyncBudget(resyncs: number): boolean {
  return resyncs < MAX_DESYNC_RESYNCS;
}
