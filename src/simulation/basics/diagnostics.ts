const verbose = typeof process !== "undefined" && process.env?.DUSKWARD_SIM_VERBOSE === "1";

/** For details that only developers need, such as why an order was refused. */
export function verboseLog(message: string): void {
  if (verbose) console.warn(message);
}

/** A time in milliseconds, for logs only: the simulation must never depend on it. */
export function logClock(): number {
  // biome-ignore lint/plugin: the only place in the simulation that may read a clock.
  return performance.now();
}
