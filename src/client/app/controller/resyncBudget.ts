/** After this many rebuilds, one more would most likely fail, too. */
const MAX_DESYNC_RESYNCS = 2;

/** `resyncs` is how often the same match has been rebuilt so far. */
export function hasResyncBudget(resyncs: number): boolean {
  return resyncs < MAX_DESYNC_RESYNCS;
}
