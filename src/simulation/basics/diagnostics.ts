const verbose = typeof process !== "undefined" && process.env?.DUSKWARD_SIM_VERBOSE === "1";

/** Says why the simulation refused something, when a developer asked to hear it. */
export function verboseLog(message: string): void {
  if (verbose) console.warn(message);
}

/** In milliseconds, for durations that developers read. A match must never depend on it. */
export function logClock(): number {
  // biome-ignore lint/plugin: the only clock that the simulation may look at.
  return performance.now();
}
